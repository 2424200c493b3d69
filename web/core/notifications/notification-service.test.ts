import '@angular/compiler';
import { expect, test, vi } from 'vitest';
import { createServices, fakeLocalStore } from '../testing.ts';
import { NotificationService } from './notification-service.ts';

test('a critical message stays until it is closed, and nothing takes its place', () => {
  vi.useFakeTimers();
  fakeLocalStore();
  const notifications = createServices(() => null).get(NotificationService);
  const shown = () => notifications.activeToast?.message;
  notifications.showToast('Saved', 'info');
  notifications.showToast('Kitchen not told', 'critical');
  expect(shown()).toBe('Kitchen not told');
  notifications.showToast('Sale completed', 'info');
  notifications.showToast('Receipt not printed', 'critical');
  notifications.showToast('Receipt not printed', 'critical');
  notifications.showToast('Low stock');
  vi.advanceTimersByTime(60_000);
  const seen = [shown()];
  for (let i = 0; i < 2; i++) {
    notifications.dismissToast();
    seen.push(shown());
  }
  vi.advanceTimersByTime(5000);
  expect([...seen, shown()]).toEqual(['Kitchen not told', 'Receipt not printed', 'Low stock', undefined]);
  vi.useRealTimers();
});

import '@angular/compiler';
import { runInInjectionContext } from '@angular/core';
import { expect, test, vi } from 'vitest';
import { createServices, fakeLocalStore } from '../testing.ts';
import { FailureToast } from './failure-toast.ts';
import { NotificationService } from './notification-service.ts';

test('a critical message stays until it is closed, and only an answer to a press comes before it', () => {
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

  notifications.showToast('Kitchen not told', 'critical');
  vi.stubGlobal('navigator', { userActivation: { isActive: true } });
  notifications.showToast('Nothing to hold', 'info');
  const answered = shown();
  vi.advanceTimersByTime(5000);
  expect([answered, shown()]).toEqual(['Nothing to hold', 'Kitchen not told']);
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

test('the next try withdraws all that earlier ones have said', () => {
  fakeLocalStore();
  const services = createServices(() => null);
  const failure = runInInjectionContext(services, () => new FailureToast());
  failure.show('No answer: try again');
  failure.show('Taken off the order');
  failure.withdraw();
  expect(services.get(NotificationService).activeToast).toBeNull();
});

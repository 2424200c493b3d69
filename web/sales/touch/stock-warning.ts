import { inject } from '@angular/core';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { NotificationService } from '../../core/notifications/notification-service.ts';
import { touchTexts } from './texts.ts';

/** Gives a function that tells that the order holds all there is of a product. */
export function injectStockWarning(): (product: { name: string }) => void {
  const notifications = inject(NotificationService);
  const t = injectTexts(touchTexts);
  return ({ name }) =>
    notifications.showToast(t('labelled', { label: name, value: t('maxInCart') }), 'warning');
}

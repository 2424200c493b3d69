import { inject } from '@angular/core';
import { type MonoTypeOperatorFunction, tap } from 'rxjs';
import { type PurchaseUndone } from '../../../domain/records/purchase.ts';
import { defineTexts } from '../../core/i18n/texts.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { NotificationService } from '../../core/notifications/notification-service.ts';

const texts = defineTexts({
  usedAtOldCost: [
    'Saved. Before that, some of this was taken by an owner or used for production: {{names}}. There it still counts at the old cost. Put back what was taken and take it again; correct the cost of what was made.',
    'تم الحفظ. قبل ذلك أخذ مالك أو استُهلك في التحضير شيء من: {{names}}. وما زال محسوباً هناك بالتكلفة القديمة. أعد ما أُخذ ثم خذه من جديد، وصحّح تكلفة ما حُضِّر.',
  ],
});

/** Tells what stays as it is when a purchase is cancelled, returned or edited. */
export function injectUsedGoodsNotice(): MonoTypeOperatorFunction<PurchaseUndone> {
  const notifications = inject(NotificationService);
  const t = injectTexts(texts);
  return tap(({ usedProducts }) => {
    if (usedProducts.length)
      notifications.showToast(t('usedAtOldCost', { names: usedProducts.join(' · ') }), 'critical');
  });
}

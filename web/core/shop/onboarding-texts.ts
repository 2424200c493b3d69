import { defineTexts } from '../i18n/texts.ts';

export const onboardingTexts = defineTexts({
  onboardingDone: [
    'Well done! Your products are in. You can start selling now.',
    'أحسنت! أصبحت موادك جاهزة، ويمكنك البدء بالبيع الآن.',
  ],
  onboardingDoneSalon: [
    'All set! Your services and your barbers are in — you can take your first customer now.',
    'كل شيء جاهز! أُدخلت خدماتك وحلاقوك، ويمكنك استقبال أول زبون الآن.',
  ],
});

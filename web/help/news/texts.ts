import { defineTexts } from '../../core/i18n/texts.ts';

export const newsTexts = defineTexts({
  featuresNewsFrom: ['Announcement from Sarvo', 'إعلان من سرفو'],
  featuresNewsHeading: ["What's new", 'ما الجديد'],
  featuresNewsZoom: ['See the picture full size', 'عرض الصورة بالحجم الكامل'],
});

import { defineTexts } from '../../core/i18n/texts.ts';

export const pictureTexts = defineTexts({
  productImageCameraDenied: [
    'Camera access was refused. Allow the camera for this app and try again.',
    'رُفض استخدام الكاميرا. اسمح للتطبيق باستخدامها وحاول مجدداً.',
  ],
  productImageCameraFailed: [
    'The camera could not be opened on this device.',
    'تعذّر فتح الكاميرا على هذا الجهاز.',
  ],
  productImageCameraStarting: ['Opening the camera…', 'جارٍ فتح الكاميرا…'],
  productImageShoot: ['Take the picture', 'التقاط الصورة'],
  productImageSwitchCamera: ['Switch camera', 'تبديل الكاميرا'],
  productImageTakeTitle: ['Take a picture', 'التقاط صورة'],
});

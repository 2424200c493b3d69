import { defineTexts } from '../../core/i18n/texts.ts';

export const cameraTexts = defineTexts({
  cameraMissing: ['No camera was found on this device.', 'لم يُعثر على كاميرا في هذا الجهاز.'],
  cameraPermissionDenied: ['Camera access blocked', 'استخدام الكاميرا محظور'],
  cameraPermissionDeniedHint: [
    'Allow camera access for this site in your browser settings, then try again.',
    'اسمح لهذا الموقع باستخدام الكاميرا من إعدادات المتصفح، ثم حاول مجدداً.',
  ],
  cameraStartFailed: ['Could not start the camera', 'تعذّر تشغيل الكاميرا'],
  done: ['Done', 'تم'],
  keepScanning: ['Keep scanning', 'متابعة المسح'],
  pointCameraAtBarcode: ['Point the camera at a barcode', 'وجّه الكاميرا نحو الباركود'],
  priceCheck: ['Price check', 'معرفة السعر'],
  scanAddToSale: ['Add to sale', 'إضافة إلى البيع'],
  scanNoPrice: ['No price set', 'لا سعر محدد'],
  startingCamera: ['Starting camera...', 'جارٍ تشغيل الكاميرا...'],
  switchCamera: ['Switch camera', 'تبديل الكاميرا'],
  torchOff: ['Light', 'الضوء'],
  torchOn: ['Light on', 'الضوء مضاء'],
});

import { defineTexts } from '../../core/i18n/texts.ts';

export const manufacturingTexts = defineTexts({
  details: ['Details', 'التفاصيل'],
  manufacturingBatches: ['Number of batches', 'عدد مرات التحضير'],
  manufacturingBatchesInvalid: ['Enter a number of batches greater than zero.', 'أدخل عدداً أكبر من الصفر.'],
  manufacturingBatchUnit: ['batch', 'مرة'],
  manufacturingConsumption: ['Expected consumption', 'الاستهلاك المتوقع'],
  manufacturingEmptyHint: [
    'Record a production run to consume ingredients and add finished stock.',
    'سجّل عملية إنتاج لتُخصم المكوّنات وتُضاف المادة الجاهزة إلى المخزون.',
  ],
  manufacturingEmptyTitle: ['No manufacturing orders yet', 'لا توجد أوامر تصنيع بعد'],
  manufacturingInStock: ['In stock', 'المتوفر'],
  manufacturingLoadFailed: ['Could not load manufacturing orders.', 'تعذّر تحميل أوامر التصنيع.'],
  manufacturingLoadProductsFailed: ['Could not load products.', 'تعذّر تحميل المواد.'],
  manufacturingNewOrder: ['New Manufacturing Order', 'أمر تصنيع جديد'],
  manufacturingNoProducts: [
    'No make-to-stock product exists yet. Open a recipe product and turn on “Pre-produce to stock”.',
    'لا توجد مادة تُحضَّر مسبقاً بعد. افتح مادة لها وصفة وفعّل «تُحضَّر مسبقاً للمخزون».',
  ],
  manufacturingOrderDetails: ['Manufacturing Order', 'أمر التصنيع'],
  manufacturingProduce: ['Produce', 'إنتاج'],
  manufacturingProduct: ['Product', 'المادة'],
  manufacturingQuantity: ['Quantity produced', 'الكمية المنتجة'],
  manufacturingRecordedBy: ['Recorded by', 'سجّله'],
  manufacturingSavedToast: [
    'Manufacturing order recorded and stock updated.',
    'سُجّل أمر التصنيع وحُدّث المخزون.',
  ],
  manufacturingSaveFailed: ['Could not record the manufacturing order.', 'تعذّر تسجيل أمر التصنيع.'],
  manufacturingSelectProduct: ['Select a product…', 'اختر المادة…'],
  manufacturingShortageWarning: [
    'Some ingredients are below the required amount — the order may be rejected.',
    'بعض المكوّنات أقل من الكمية المطلوبة، وقد يُرفض الأمر.',
  ],
  manufacturingSubtitle: [
    'Batch-produce make-to-stock items and replenish inventory.',
    'سجّل ما تحضّره مسبقاً ليُضاف إلى المخزون.',
  ],
  manufacturingTotalCost: ['Total Cost', 'التكلفة الإجمالية'],
  manufacturingTotalCostHint: [
    'Value transferred from raw materials into this finished-good batch (base currency). This is this batch’s own cost, not the blended average cost the product now carries.',
    'القيمة المنقولة من المواد الأولية إلى ما حُضّر (بالعملة الأساسية). هذه تكلفته وحده، لا متوسط تكلفة المادة الحالي.',
  ],
  manufacturingTotalProduced: ['Total produced', 'إجمالي الإنتاج'],
  unitCost: ['Unit Cost', 'تكلفة الوحدة'],
});

/** Says nothing about what a question is after. */
export const STOP_WORDS = `
  كيف كيفيه شلون شو ايش وين اين هل ما ماذا لماذا ليش ليه بدي بدنا بدك اريد نريد ابي ممكن لو سمحت يعني
  طيب هلا هلق في من الي علي عن مع او و ثم هذا هذه هاد هاي هيك ذلك انا نحن هو هي اعمل عمل اسوي سوي يتم
  طريقه اقدر استطيع شي شيء كل بس فقط لا مش مو قد عند عندي الذي التي كان برنامج البرنامج سرفو عمليه
  عمليات خطوات خطوه لازم يجب بعمل منعمل بقدر فيني ازاي كمان اول شغل بشتغل تعامل اتعامل نتعامل مثل متل
  استعمل ستعمل استخدم ستخدم
  how do does i can to a an the what where is are my in on of for and or with it this that want need
  please why when which you me should would there be from sarvo make process get go use using some any
  one out`;

/** The words that mean the same, by the one that stands for them all. */
export const SYNONYMS: Readonly<Record<string, string>> = {
  ماده: 'منتج منتجات صنف اصناف مواد بضاعه بضايع اغراض سلعه سلع product products item items',
  تصنيف: 'تصنيفات قسم اقسام فئه فئات category categories',
  بيع: 'بيع مبيع مبيعات بيعه بيعات يبيع ابيع بعت ينباع تنباع بينباع بتنباع sale sales sell selling sold',
  فاتوره: 'فاتوره فواتير invoice invoices receipt',
  كاشير: 'كاشير cashier',
  شراء: 'شراء مشتريات مشترى اشتري اشتريت شري purchase purchases buy bought',
  مورد: 'موردين تاجر تجار supplier suppliers vendor',
  ارجاع: 'ارجاع مرتجع مرتجعات استرجاع رجعه رجع رجعت ارجع استرداد return returns refund',
  سعر: 'سعر اسعار تسعير تسعيره اسعر بسعر price prices pricing',
  تكلفه: 'تكلفه كلفه cost',
  عميل: 'عميل عملاء زبون زباين زبائن client clients customer customers',
  دين: 'دين ديون دينه اجل تقسيط debt credit',
  صندوق: 'صندوق درج كاش نقد نقدي نقديه cash drawer',
  مصروف: 'مصروف مصاريف مصروفات expense expenses',
  سحب: 'سحب سحوبات مسحوبات withdraw withdrawal',
  مخزون: 'مخزون ستوك كميه كميات stock inventory',
  جرد: 'جرد stocktake count',
  تالف: 'تالف اتلاف خربان منتهي damaged spoilage',
  تعبئه: 'تعبئه عبوه كرتونه كرتون علبه باكيت packaging package box carton',
  باركود: 'باركود كود barcode barcodes',
  طباعه: 'طابعه طبع اطبعها طباعه اطبع print printer',
  نسخه: 'نسخه احتياطيه باكاب backup',
  ربح: 'ربح ارباح مربح profit profits',
  تقرير: 'تقرير تقارير report reports',
  ورديه: 'ورديه ورديات شيفت shift shifts',
  مستخدم: 'مستخدم مستخدمين موظف موظفين user users employee',
  صلاحيات: 'صلاحيه صلاحيات permission permissions',
  هاتف: 'موبايل جوال تلفون تليفون هاتف phone mobile',
  اكسل: 'اكسل excel',
  استيراد: 'استيراد import',
  خصم: 'خصم حسم تخفيض discount',
  دفعه: 'دفع دفعه دفعات سدد تسديد سداد قبض payment paid pay',
  تعليق: 'تعليق علق hold',
  سريع: 'سريع quick',
  ابدا: 'ابدا ابلش بلش بدايه بدء start begin',
  اضافه: 'اضيف ضيف اضافه ادخل دخل سجل تسجيل جديد جديده add create new',
  عرض: 'شوف اشوف اعرف عرض see view show',
  لغه: 'لغه عربي انجليزي language english',
  عمله: 'عمله دولار ليره currency',
  راسمال: 'راس رسمال راسمال capital',
  رمز: 'رمز باسورد كلمه pin password',
  تعديل: 'تعديل عدل غير edit change',
  الغاء: 'الغاء الغي احذف حذف cancel delete',
  مستوي: 'مستوي مستويات level levels',
  وزن: 'وزن موزون موزونة موزونات اوزان ميزان كيلو كيلوغرام كيلوات كغ غرام فرط فرطي weight weighed weigh kg kilo kilogram gram loose bulk scale',
  تصفير: 'تصفير صفر اصفر صفري reset wipe',
  شعار: 'شعار لوغو لوجو لوقو logo',
  تفعيل: 'فعل تفعيل افعل enable activate',
  مثال: 'مثال امثله شرح example',
};

/** What Arabic puts before and after a word; the first that fits counts. */
export const PREFIXES = 'وبال وال بال لل كال فال ال و ب ل ف ع ك'.split(' ');
export const SUFFIXES = 'اتها اتهم ات ون ين ها هم كم نا ني لي ه ي ا'.split(' ');

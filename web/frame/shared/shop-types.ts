import { type StoreType } from '../../../domain/storeTypes.ts';
import { type StarterProduct } from './starter-catalogue.ts';

/** A built-in content text in both languages. */
export interface BilingualText {
  readonly ar: string;
  readonly en: string;
}

export interface ShopTypePreset {
  readonly key: StoreType;
  readonly label: BilingualText;
  /** The sections that such a shop usually sorts its goods into. */
  readonly categories: readonly BilingualText[];
}

const preset = (key: StoreType, ar: string, en: string, categories: readonly string[]): ShopTypePreset => ({
  key,
  label: { ar, en },
  categories: categories.map(pair => {
    const [arabic = '', english = ''] = pair.split(' | ');
    return { ar: arabic, en: english };
  }),
});

export const shopTypePresets: readonly ShopTypePreset[] = [
  preset('supermarket', 'سوبر ماركت ومواد غذائية', 'Supermarket & grocery', [
    'مواد تموينية | Staples',
    'معلبات | Canned Food',
    'مشروبات | Drinks',
    'ألبان وأجبان | Dairy & Cheese',
    'مجمدات | Frozen Food',
    'خبز ومعجنات | Bread & Bakery',
    'حلويات وسكاكر | Sweets & Candy',
    'موالح وشيبس | Nuts & Chips',
    'بهارات | Spices',
    'منظفات | Cleaning',
    'عناية شخصية | Personal Care',
    'مستلزمات أطفال | Baby Care',
    'أدوات منزلية | Household',
    'دخان ومعسل | Tobacco',
  ]),
  preset('electronics', 'موبايلات وإلكترونيات', 'Mobiles & electronics', [
    'موبايلات | Phones',
    'شواحن | Chargers',
    'كابلات | Cables',
    'سماعات | Headphones',
    'كفرات | Cases',
    'واقيات شاشة | Screen Protectors',
    'بطاريات متنقلة | Power Banks',
    'ساعات ذكية | Smart Watches',
    'ذواكر وفلاشات | Memory & USB Drives',
    'قطع صيانة | Repair Parts',
    'شرائح ورصيد | SIM Cards & Top-ups',
    'إكسسوارات | Accessories',
  ]),
  preset('ceramic', 'سيراميك وأدوات صحية', 'Ceramics & sanitary ware', [
    'سيراميك أرضيات | Floor Tiles',
    'سيراميك جدران | Wall Tiles',
    'بورسلان | Porcelain',
    'رخام | Marble',
    'مغاسل | Sinks',
    'مراحيض | Toilets',
    'خلاطات | Taps',
    'بانيو ودوش | Baths & Showers',
    'إكسسوارات حمام | Bathroom Accessories',
    'سخانات | Heaters',
    'لواصق وروبة | Tile Adhesive & Grout',
    'أنابيب ووصلات | Pipes & Fittings',
  ]),
  preset('clothing', 'ألبسة وأحذية', 'Clothing & shoes', [
    'ألبسة رجالية | Men',
    'ألبسة نسائية | Women',
    'ألبسة أطفال | Kids',
    'ألبسة رضّع | Babies',
    'ألبسة رياضية | Sportswear',
    'ألبسة داخلية | Underwear',
    'بيجامات | Sleepwear',
    'جوارب | Socks',
    'أحذية | Shoes',
    'حقائب | Bags',
    'عطور | Perfumes',
    'إكسسوارات | Accessories',
  ]),
  preset('pharmacy', 'صيدلية', 'Pharmacy', [
    'مسكنات | Pain Relief',
    'مضادات حيوية | Antibiotics',
    'أدوية هضمية | Digestive Medicine',
    'أدوية مزمنة | Chronic Medicine',
    'فيتامينات ومكملات | Vitamins & Supplements',
    'حليب أطفال | Baby Formula',
    'عناية بالطفل | Baby Care',
    'عناية بالبشرة | Skin Care',
    'مكياج | Cosmetics',
    'عناية شخصية | Personal Care',
    'مستلزمات طبية | Medical Supplies',
    'أجهزة طبية | Medical Devices',
  ]),
  preset('cafe', 'مقهى', 'Café', [
    'مشروبات ساخنة | Hot Drinks',
    'مشروبات باردة | Cold Drinks',
    'قهوة | Coffee',
    'عصائر طازجة | Fresh Juices',
    'ميلك شيك | Milkshakes',
    'حلويات | Desserts',
    'معجنات | Pastries',
    'سناكات | Snacks',
    'أراكيل | Hookah',
    'مستلزمات | Supplies',
  ]),
  preset('restaurant', 'مطعم', 'Restaurant', [
    'مقبلات | Starters',
    'سلطات | Salads',
    'شوربات | Soups',
    'أطباق رئيسية | Main Dishes',
    'مشاوي | Grills',
    'سندويش | Sandwiches',
    'بيتزا ومعجنات | Pizza & Pastries',
    'وجبات أطفال | Kids Meals',
    'حلويات | Desserts',
    'مشروبات باردة | Cold Drinks',
    'مشروبات ساخنة | Hot Drinks',
    'إضافات | Extras',
  ]),
  preset('wholesale', 'جملة', 'Wholesale', [
    'مواد غذائية | Food',
    'رز وسكر وبقوليات | Rice, Sugar & Legumes',
    'زيوت وسمون | Oils & Ghee',
    'معلبات | Canned Food',
    'مشروبات | Drinks',
    'حلويات وبسكويت | Sweets & Biscuits',
    'منظفات | Cleaning',
    'عناية شخصية | Personal Care',
    'ورقيات ومحارم | Paper & Tissues',
    'أدوات منزلية | Household',
    'دخان | Tobacco',
  ]),
  preset('gym', 'نادي رياضي', 'Gym / sports club', [
    'بروتين | Protein',
    'مكملات غذائية | Supplements',
    'مشروبات رياضية | Sports Drinks',
    'سناكات صحية | Healthy Snacks',
    'ملابس رياضية | Sportswear',
    'معدات رياضية | Equipment',
    'إكسسوارات | Accessories',
  ]),
  preset('barber', 'صالون حلاقة', 'Barber salon', [
    'حلاقة شعر | Haircuts',
    'ذقن | Beard',
    'عناية بالبشرة | Skin Care',
    'صبغة شعر | Hair Colour',
    'باقات عرسان | Groom Packages',
    'منتجات شعر | Hair Products',
    'عطور | Fragrances',
  ]),
  preset('nutsdairy', 'موالح وألبان', 'Nuts & dairy', [
    'موالح | Nuts',
    'بزورات | Seeds',
    'فواكه مجففة | Dried Fruits',
    'ألبان | Dairy',
    'أجبان | Cheese',
    'لبنة | Labneh',
    'زبدة وسمنة | Butter & Ghee',
    'بيض | Eggs',
    'قهوة | Coffee',
    'بهارات | Spices',
    'حلويات | Sweets',
  ]),
  preset('hardware', 'عدد وأدوات بناء', 'Hardware & tools', [
    'عدد يدوية | Hand Tools',
    'عدد كهربائية | Power Tools',
    'براغي ومسامير | Screws & Nails',
    'أدوات كهربائية | Electrical Supplies',
    'إنارة | Lighting',
    'أدوات صحية | Plumbing',
    'دهانات | Paints',
    'لواصق | Adhesives',
    'أقفال ومفصلات | Locks & Hinges',
    'معدات سلامة | Safety Gear',
    'أدوات حدائق | Garden Tools',
  ]),
  preset('bookstore', 'مكتبة وقرطاسية', 'Books & stationery', [
    'كتب | Books',
    'دفاتر | Notebooks',
    'أقلام | Pens',
    'لوازم مكتبية | Office Supplies',
    'لوازم رسم | Art Supplies',
    'حقائب مدرسية | School Bags',
    'ورق | Paper',
    'ألعاب تعليمية | Educational Toys',
    'هدايا | Gifts',
    'تصوير وطباعة | Copy & Print',
  ]),
  preset('packaging', 'مواد تغليف', 'Packaging supplies', [
    'أكياس نايلون | Plastic Bags',
    'أكياس ورقية | Paper Bags',
    'كرتون | Cardboard',
    'علب بلاستيك | Plastic Containers',
    'علب فوم | Foam Containers',
    'كاسات | Cups',
    'صحون وملاعق | Plates & Cutlery',
    'قصدير ونايلون تغليف | Foil & Cling Film',
    'محارم | Tissues',
    'لاصق | Tape',
  ]),
  preset('variety', 'منوعات وأدوات منزلية', 'Variety & household', [
    'أدوات منزلية | Household',
    'أدوات مطبخ | Kitchenware',
    'بلاستيكيات | Plastics',
    'منظفات | Cleaning',
    'أجهزة صغيرة | Small Appliances',
    'ألعاب | Toys',
    'هدايا | Gifts',
    'قرطاسية | Stationery',
    'عطور | Perfumes',
    'إكسسوارات | Accessories',
  ]),
  preset('tobacco', 'دخان ومعسل', 'Tobacco shop', [
    'دخان أجنبي | Foreign Cigarettes',
    'دخان وطني | Local Cigarettes',
    'سيجار | Cigars',
    'دخان لف | Rolling Tobacco',
    'معسل | Hookah Tobacco',
    'أراكيل | Hookahs',
    'فحم | Charcoal',
    'إكسسوارات أراكيل | Hookah Accessories',
    'سجائر إلكترونية | E-cigarettes',
    'نكهات إلكترونية | E-liquids',
    'قداحات | Lighters',
    'مشروبات | Drinks',
    'سكاكر وعلكة | Candy & Gum',
  ]),
  preset('general', 'محل عام', 'General shop', [
    'مواد غذائية | Food',
    'مشروبات | Drinks',
    'منظفات | Cleaning',
    'عناية شخصية | Personal Care',
    'أدوات منزلية | Household',
    'قرطاسية | Stationery',
    'ألعاب | Toys',
    'إكسسوارات | Accessories',
    'متفرقات | Miscellaneous',
  ]),
];

export const presetOf = (key: string): ShopTypePreset =>
  shopTypePresets.find(type => type.key === key) ?? shopTypePresets.at(-1)!;

/** The everyday goods that a new shop of this kind can start with; empty for most kinds. */
export async function starterCatalogueFor(key: string): Promise<readonly StarterProduct[]> {
  if (key !== 'supermarket' && key !== 'wholesale') return [];
  return (await import('./starter-catalogue.ts')).starterCatalogue;
}

import { type StoreType } from '../../../domain/store-types.ts';
import { type BilingualText, presetOf } from '../../core/shop/shop-types.ts';

/** The bigger pack that a product is usually bought in. */
interface StarterPack extends BilingualText {
  /** How many selling units it holds. */
  readonly n: number;
}

/** One of the everyday goods that a new grocery can start with. */
export interface StarterProduct {
  readonly name: BilingualText;
  readonly cat: BilingualText;
  readonly pack?: StarterPack;
  /** Sold by weight; without it by the piece. */
  readonly unit?: 'kg';
}

/**
 * The goods of each category of a grocery, one a line: Arabic name | English name | how it is sold. "kg" is sold by weight.
 * A word with a number is the pack and how many it holds.
 */
const goods: Readonly<Record<string, string>> = {
  Staples: `
    رز مصري فرط | Egyptian rice, loose | kg sack 25
    رز طويل فرط | Long-grain rice, loose | kg sack 25
    سكر فرط | Sugar, loose | kg sack 50
    طحين فرط | Flour, loose | kg sack 50
    برغل ناعم فرط | Fine bulgur, loose | kg sack 25
    برغل خشن فرط | Coarse bulgur, loose | kg sack 25
    عدس مجروش فرط | Split red lentils, loose | kg sack 25
    عدس حب فرط | Whole lentils, loose | kg sack 25
    حمص حب فرط | Dried chickpeas, loose | kg sack 25
    فاصولياء حب فرط | Dried white beans, loose | kg sack 25
    فول حب فرط | Dried broad beans, loose | kg sack 25
    ملوخية يابسة فرط | Dried molokhia, loose | kg
    رز مصري 1 كغ | Egyptian rice 1 kg | pack 10
    رز بسمتي 1 كغ | Basmati rice 1 kg | pack 10
    رز بسمتي 5 كغ | Basmati rice 5 kg | pack 4
    سكر 1 كغ | Sugar 1 kg | pack 10
    طحين 1 كغ | Flour 1 kg | pack 10
    برغل 1 كغ | Bulgur 1 kg | carton 12
    فريكة 900 غ | Freekeh 900 g | carton 12
    سميد 500 غ | Semolina 500 g | carton 20
    نشاء 200 غ | Corn starch 200 g | carton 24
    ملح طعام 700 غ | Table salt 700 g | carton 20
    سباغيتي 400 غ | Spaghetti 400 g | carton 20
    معكرونة أقلام 400 غ | Penne 400 g | carton 20
    معكرونة كوع 400 غ | Elbow macaroni 400 g | carton 20
    شعيرية 350 غ | Vermicelli 350 g | carton 20
    إندومي 70 غ | Indomie noodles 70 g | carton 40
    زيت دوار الشمس 1 ل | Sunflower oil 1 L | carton 12
    زيت دوار الشمس 4 ل | Sunflower oil 4 L | carton 4
    زيت ذرة 1 ل | Corn oil 1 L | carton 12
    زيت زيتون 1 ل | Olive oil 1 L | carton 12
    سمنة نباتية 1 كغ | Vegetable ghee 1 kg | carton 12
    سمنة نباتية 2 كغ | Vegetable ghee 2 kg | carton 6
    سمن حيواني 1 كغ | Butter ghee 1 kg | carton 12
    طحينة 400 غ | Tahini 400 g | carton 12
    حلاوة طحينية 400 غ | Halva 400 g | carton 12
    دبس رمان 500 مل | Pomegranate molasses 500 ml | carton 12
    دبس عنب 500 غ | Grape molasses 500 g | carton 12
    عسل 500 غ | Honey 500 g | carton 12
    مربى مشمش 450 غ | Apricot jam 450 g | carton 12
    مربى فريز 450 غ | Strawberry jam 450 g | carton 12
    شوكولا للدهن 350 غ | Chocolate spread 350 g | carton 12
    خل أبيض 500 مل | White vinegar 500 ml | carton 12
    خل تفاح 500 مل | Apple vinegar 500 ml | carton 12
    عصير حامض 500 مل | Lemon juice 500 ml | carton 12
    كتشب 400 غ | Ketchup 400 g | carton 12
    مايونيز 400 غ | Mayonnaise 400 g | carton 12
    خردل 200 غ | Mustard 200 g | carton 24
    شاي 250 غ | Black tea 250 g | carton 24
    شاي 500 غ | Black tea 500 g | carton 12
    شاي ظروف 100 ظرف | Tea bags, 100 | box 12
    متة خارطة 250 غ | Kharta mate 250 g | carton 20
    متة بيبوري 250 غ | Pipore mate 250 g | carton 20
    قهوة بهيل 200 غ | Coffee with cardamom 200 g | box 20
    قهوة سادة 200 غ | Plain ground coffee 200 g | box 20
    قهوة سريعة الذوبان 50 غ | Instant coffee 50 g | box 12
    نسكافيه 3 في 1 | Nescafé 3 in 1 | box 24
    كاكاو 100 غ | Cocoa powder 100 g | box 12
    زهورات 40 غ | Herbal tea 40 g | box 12
    خميرة فورية 10 غ | Instant yeast 10 g | box 24
    بيكنغ باودر 10 غ | Baking powder 10 g | box 50
    فانيليا 5 غ | Vanilla powder 5 g | box 50
    مكعبات مرقة دجاج | Chicken stock cubes | box 24`,
  'Canned Food': `
    فول مدمس 400 غ | Foul medames 400 g | carton 24
    حمص حب معلب 400 غ | Canned chickpeas 400 g | carton 24
    حمص بطحينة 400 غ | Hummus 400 g | carton 24
    فاصولياء بيضاء 400 غ | White beans 400 g | carton 24
    فاصولياء حمراء 400 غ | Red beans 400 g | carton 24
    بازلاء 400 غ | Green peas 400 g | carton 24
    ذرة حلوة 340 غ | Sweet corn 340 g | carton 24
    فطر 400 غ | Mushrooms 400 g | carton 24
    دبس بندورة 400 غ | Tomato paste 400 g | carton 24
    دبس بندورة 800 غ | Tomato paste 800 g | carton 12
    بندورة مقطعة 400 غ | Chopped tomatoes 400 g | carton 24
    تونة 160 غ | Tuna 160 g | carton 48
    سردين 125 غ | Sardines 125 g | carton 50
    مرتديلا دجاج 380 غ | Chicken luncheon meat 380 g | carton 24
    مرتديلا بقر 200 غ | Beef luncheon meat 200 g | carton 48
    زيتون أخضر 600 غ | Green olives 600 g | carton 12
    زيتون أسود 600 غ | Black olives 600 g | carton 12
    مخلل خيار 600 غ | Pickled cucumbers 600 g | carton 12
    مخلل مشكل 600 غ | Mixed pickles 600 g | carton 12
    مكدوس 800 غ | Makdous 800 g | carton 12
    ورق عنب 400 غ | Vine leaves 400 g | carton 12
    أناناس شرائح 565 غ | Pineapple slices 565 g | carton 24
    دراق معلب 820 غ | Canned peaches 820 g | carton 12
    كوكتيل فواكه 820 غ | Fruit cocktail 820 g | carton 12`,
  Drinks: `
    ماء 0.5 ل | Water 0.5 L | pack 12
    ماء 1.5 ل | Water 1.5 L | pack 6
    مياه غازية 250 مل | Sparkling water 250 ml | pack 24
    كوكاكولا 330 مل | Coca-Cola 330 ml | pack 24
    بيبسي 330 مل | Pepsi 330 ml | pack 24
    سفن أب 330 مل | 7Up 330 ml | pack 24
    ميرندا برتقال 330 مل | Mirinda orange 330 ml | pack 24
    كولا 1.25 ل | Cola 1.25 L | pack 6
    كولا 2.25 ل | Cola 2.25 L | pack 6
    غازوزة ليمون 1.25 ل | Lemon soda 1.25 L | pack 6
    غازوزة برتقال 1.25 ل | Orange soda 1.25 L | pack 6
    مشروب طاقة 250 مل | Energy drink 250 ml | pack 24
    شراب شعير 330 مل | Malt drink 330 ml | pack 24
    شاي مثلج 330 مل | Iced tea 330 ml | pack 24
    عصير برتقال 1 ل | Orange juice 1 L | pack 12
    عصير تفاح 1 ل | Apple juice 1 L | pack 12
    عصير كوكتيل 1 ل | Fruit juice mix 1 L | pack 12
    عصير برتقال 200 مل | Orange juice 200 ml | carton 24
    عصير كوكتيل 200 مل | Fruit juice mix 200 ml | carton 24`,
  'Dairy & Cheese': `
    جبنة بيضاء فرط | White cheese, loose | kg
    جبنة شلل فرط | String cheese, loose | kg
    جبنة قشقوان فرط | Kashkaval cheese, loose | kg
    لبنة فرط | Labneh, loose | kg
    قريشة فرط | Curd cheese, loose | kg
    بيض | Eggs | tray
    لبن رائب 1 كغ | Yoghurt 1 kg
    لبنة 500 غ | Labneh 500 g | carton 12
    حليب 1 ل | Milk 1 L | carton 12
    حليب 200 مل | Milk 200 ml | carton 24
    حليب بالشوكولا 200 مل | Chocolate milk 200 ml | carton 24
    حليب مجفف 400 غ | Milk powder 400 g | carton 24
    حليب مجفف 2.25 كغ | Milk powder 2.25 kg | carton 6
    حليب مكثف محلى 397 غ | Sweetened condensed milk 397 g | carton 24
    جبنة مثلثات 8 قطع | Cheese triangles, 8 | carton 36
    جبنة كريم 200 غ | Cream cheese 200 g | carton 24
    قشطة 170 غ | Canned cream 170 g | carton 48
    زبدة 200 غ | Butter 200 g | carton 20`,
  'Frozen Food': `
    فروج مجمد 1 كغ | Frozen whole chicken 1 kg | carton 10
    صدور دجاج 900 غ | Chicken breasts 900 g | carton 10
    ناغتس دجاج 400 غ | Chicken nuggets 400 g | carton 12
    برغر دجاج 400 غ | Chicken burgers 400 g | carton 12
    برغر بقر 400 غ | Beef burgers 400 g | carton 12
    نقانق 340 غ | Sausages 340 g | carton 20
    بطاطا للقلي 1 كغ | French fries 1 kg | carton 10
    بازلاء مجمدة 400 غ | Frozen peas 400 g | carton 20
    بامية مجمدة 400 غ | Frozen okra 400 g | carton 20
    ملوخية مجمدة 400 غ | Frozen molokhia 400 g | carton 20
    خضار مشكلة مجمدة 400 غ | Frozen mixed vegetables 400 g | carton 20`,
  'Bread & Bakery': `
    خبز عربي ربطة | Flat bread, bundle
    خبز سياحي ربطة | Thin flat bread, bundle
    خبز أسمر ربطة | Brown flat bread, bundle
    صمون | Bread rolls
    خبز توست 600 غ | Toast bread 600 g
    كعك بسمسم 400 غ | Sesame rusks 400 g
    شابورة 350 غ | Rusk toast 350 g
    كرواسان مغلف | Packed croissant | box 24`,
  'Sweets & Candy': `
    بسكويت شاي | Tea biscuits | box 24
    بسكويت بالشوكولا | Chocolate biscuits | box 24
    بسكويت بالتمر | Date biscuits | box 24
    بسكويت بالكريما | Cream biscuits | box 24
    بسكويت عائلي 400 غ | Family biscuits 400 g | carton 12
    ويفر بندق | Hazelnut wafer | box 24
    ويفر شوكولا | Chocolate wafer | box 24
    شوكولا بالحليب | Milk chocolate bar | box 24
    شوكولا بالبندق | Hazelnut chocolate bar | box 24
    شوكولا بالكراميل | Caramel chocolate bar | box 24
    شوكولا داكنة 80 غ | Dark chocolate 80 g | box 12
    كيك مغلف | Packed cake | box 24
    نوغا | Nougat bar | box 24
    راحة 300 غ | Turkish delight 300 g | box 12
    مارشميلو | Marshmallows | box 24
    جيلاتين فواكه | Fruit gummies | box 24
    سكاكر نعناع | Mint candy | box 24
    سكاكر فواكه | Fruit candy | box 24
    مصاص | Lollipop | box 50
    علكة نعناع | Mint gum | box 20
    علكة فواكه | Fruit gum | box 50`,
  'Nuts & Chips': `
    بزر دوار الشمس فرط | Sunflower seeds, loose | kg
    بزر أبيض فرط | Pumpkin seeds, loose | kg
    فستق سوداني فرط | Peanuts, loose | kg
    فستق حلبي فرط | Pistachios, loose | kg
    كاجو فرط | Cashews, loose | kg
    لوز فرط | Almonds, loose | kg
    بندق فرط | Hazelnuts, loose | kg
    قضامة فرط | Roasted chickpeas, loose | kg
    موالح مشكلة فرط | Mixed nuts, loose | kg
    شيبس بطاطا ملح | Salted potato chips | carton 50
    شيبس بطاطا كتشب | Ketchup potato chips | carton 50
    شيبس بطاطا خل | Vinegar potato chips | carton 50
    شيبس ذرة بالجبنة | Cheese corn puffs | carton 50
    شيبس عائلي 150 غ | Family potato chips 150 g | carton 12
    بوشار مايكرويف 100 غ | Microwave popcorn 100 g | carton 24
    بزر مغلف 30 غ | Packed seeds 30 g | box 24`,
  Spices: `
    زعتر 400 غ | Thyme mix 400 g | box 12
    فلفل أسود 50 غ | Black pepper 50 g | box 12
    سبع بهارات 50 غ | Seven spices 50 g | box 12
    بهار دجاج 50 غ | Chicken spice 50 g | box 12
    كمون 50 غ | Cumin 50 g | box 12
    كركم 50 غ | Turmeric 50 g | box 12
    كاري 50 غ | Curry powder 50 g | box 12
    قرفة 50 غ | Cinnamon 50 g | box 12
    بابريكا 50 غ | Paprika 50 g | box 12
    شطة 50 غ | Chilli powder 50 g | box 12
    سماق 100 غ | Sumac 100 g | box 12
    هيل حب 25 غ | Cardamom pods 25 g | box 12
    ملح ليمون 50 غ | Citric acid 50 g | box 24`,
  Cleaning: `
    مسحوق غسيل يدوي 900 غ | Hand washing powder 900 g | carton 10
    مسحوق غسيل آلي 2.5 كغ | Machine washing powder 2.5 kg | carton 4
    سائل غسيل 3 ل | Liquid detergent 3 L | carton 4
    منعم غسيل 1 ل | Fabric softener 1 L | carton 12
    سائل جلي 750 مل | Dishwashing liquid 750 ml | carton 12
    كلور 1 ل | Bleach 1 L | carton 12
    منظف أرضيات 1 ل | Floor cleaner 1 L | carton 12
    منظف زجاج 500 مل | Glass cleaner 500 ml | carton 12
    منظف حمامات 750 مل | Bathroom cleaner 750 ml | carton 12
    مسلك مجاري 500 غ | Drain opener 500 g | carton 12
    معطر جو 300 مل | Air freshener 300 ml | carton 12
    مبيد حشرات 400 مل | Insect spray 400 ml | carton 12
    صابون غسيل | Laundry soap bar | box 12
    ليفة جلي | Kitchen sponge | pack 12
    سلك جلي | Steel wool | pack 12
    أكياس قمامة رول | Bin bags, roll
    قفازات مطبخ | Rubber gloves
    محارم مطبخ رولين | Kitchen towels, 2 rolls | pack 12`,
  'Personal Care': `
    صابون غار | Laurel soap bar | box 12
    صابون معطر 125 غ | Scented soap 125 g | box 12
    صابون سائل 500 مل | Liquid hand soap 500 ml | carton 12
    شامبو 400 مل | Shampoo 400 ml | carton 12
    بلسم شعر 400 مل | Hair conditioner 400 ml | carton 12
    جل شعر 250 مل | Hair gel 250 ml | carton 12
    معجون أسنان 100 مل | Toothpaste 100 ml | box 12
    فرشاة أسنان | Toothbrush | box 12
    شفرات حلاقة | Disposable razor | box 24
    رغوة حلاقة 200 مل | Shaving foam 200 ml | carton 12
    مزيل عرق 150 مل | Deodorant spray 150 ml | carton 12
    كريم مرطب 100 مل | Moisturising cream 100 ml | box 12
    أعواد قطن | Cotton buds | box 12
    فوط نسائية | Sanitary pads | carton 24
    محارم ناعمة علبة | Facial tissues, box | carton 24
    محارم جيب | Pocket tissues | pack 10
    ورق تواليت 4 رول | Toilet paper, 4 rolls | pack 12`,
  'Baby Care': `
    حفاضات مقاس 3 | Nappies, size 3 | pack 4
    حفاضات مقاس 4 | Nappies, size 4 | pack 4
    حفاضات مقاس 5 | Nappies, size 5 | pack 4
    مناديل مبللة للأطفال | Baby wipes | carton 24
    حليب أطفال 400 غ | Baby formula 400 g | carton 12
    شامبو أطفال 250 مل | Baby shampoo 250 ml | carton 12
    بودرة أطفال 200 غ | Baby powder 200 g | carton 12`,
  Household: `
    بطاريات AA | AA batteries | box 20
    بطاريات AAA | AAA batteries | box 20
    لمبة ليد 12 واط | LED bulb 12 W | box 10
    شمع | Candles | box 12
    كبريت | Matches | pack 10
    لاصق شفاف | Clear tape | box 12
    ورق قصدير | Aluminium foil | box 12
    نايلون تغليف | Cling film | box 12
    كاسات بلاستيك 50 قطعة | Plastic cups, 50 | carton 20
    صحون بلاستيك 25 قطعة | Plastic plates, 25 | carton 20
    مكنسة | Broom
    ممسحة | Mop
    سطل | Bucket`,
  Tobacco: `
    مالبورو أحمر | Marlboro Red | cigarettes
    مالبورو أبيض | Marlboro Gold | cigarettes
    وينستون أزرق | Winston Blue | cigarettes
    وينستون أحمر | Winston Red | cigarettes
    كينت | Kent | cigarettes
    غلواز أحمر | Gauloises Red | cigarettes
    غلواز أصفر | Gauloises Yellow | cigarettes
    ماستر | Master | cigarettes
    إيليغانس | Elegance | cigarettes
    الحمراء طويلة | Hamra Long | cigarettes
    الحمراء قصيرة | Hamra Short | cigarettes
    معسل تفاحتين 50 غ | Double apple hookah tobacco 50 g | box 10
    معسل عنب ونعنع 50 غ | Grape and mint hookah tobacco 50 g | box 10
    فحم أراكيل 1 كغ | Hookah charcoal 1 kg | carton 10
    قداحة | Lighter | box 50
    ورق لف | Rolling papers | box 50`,
};

const packs: Readonly<Record<string, StarterPack>> = {
  pack: { ar: 'طرد', en: 'Pack', n: 0 },
  carton: { ar: 'كرتونة', en: 'Carton', n: 0 },
  box: { ar: 'علبة', en: 'Box', n: 0 },
  sack: { ar: 'كيس', en: 'Sack', n: 0 },
  cigarettes: { ar: 'كروز', en: 'Carton', n: 10 },
  tray: { ar: 'صفد', en: 'Tray', n: 30 },
};

function readProduct(line: string, cat: BilingualText): StarterProduct {
  const [ar = '', en = '', sold = ''] = line.split(' | ').map(part => part.trim());
  const [kind = '', count] = sold.replace(/^kg ?/, '').split(' ');
  const pack = packs[kind];
  return {
    name: { ar, en },
    cat,
    ...(pack && { pack: { ...pack, n: Number(count ?? pack.n) } }),
    ...(sold.startsWith('kg') && { unit: 'kg' }),
  };
}

export const starterCatalogue: readonly StarterProduct[] = presetOf('supermarket').categories.flatMap(cat =>
  goods[cat.en]!.trim()
    .split('\n')
    .map(line => readProduct(line, cat)),
);

/** The everyday goods that a new shop of this kind can start with; empty for most kinds. */
export const starterCatalogueFor = (key: StoreType): readonly StarterProduct[] =>
  key === 'supermarket' || key === 'wholesale' ? starterCatalogue : [];

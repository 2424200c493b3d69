import { defineTexts } from '../../core/i18n/texts.ts';

export const assistantTexts = defineTexts({
  helpAssistantOffline: ['Works offline', 'يعمل دون إنترنت'],
  helpAssistantTitle: ['Sarvo Assistant', 'مساعد سرفو'],
  helpBackToChat: ['Back', 'رجوع'],
  helpBarred: [
    'Steps without “Show me” are on screens that your account doesn’t open. Ask the administrator.',
    'الخطوات التي لا زر «أرني» بجانبها في شاشات لا يفتحها حسابك. اسأل المدير.',
  ],
  helpBrowseAll: ['Browse all topics', 'تصفح كل المواضيع'],
  helpCatCash: ['Cash & expenses', 'الصندوق والمصاريف'],
  helpCatFollowUp: ['Following up sales', 'متابعة المبيعات'],
  helpCatProducts: ['Products & pricing', 'المواد والأسعار'],
  helpCatPurchases: ['Purchases', 'المشتريات'],
  helpCatReturns: ['Returns & corrections', 'المرتجعات والتصحيح'],
  helpCatSelling: ['Selling', 'البيع'],
  helpCatSettings: ['Settings & devices', 'الإعدادات والأجهزة'],
  helpCatStart: ['Getting started', 'البداية'],
  helpCatStock: ['Stock', 'المخزون'],
  helpDidYouMean: ['Did you mean one of these?', 'هل تقصد أحد هذه الأسئلة؟'],
  helpGreetingBody: [
    'Pick a question below, or ask in your own words.',
    'اختر سؤالاً من الأسفل، أو اسأل بكلماتك.',
  ],
  helpGreetingTitle: ['Hi! How can I help?', 'أهلاً! كيف أساعدك؟'],
  helpHintBody: [
    'Need anything about the app? Ask me here, any time.',
    'اسألني هنا عن أي شيء في البرنامج، متى شئت.',
  ],
  helpHintTitle: ['The Sarvo assistant is here', 'مساعد سرفو هنا'],
  helpInputPlaceholder: ['Type your question…', 'اكتب سؤالك…'],
  helpMinimize: ['Minimize', 'تصغير'],
  helpNewChat: ['New conversation', 'محادثة جديدة'],
  helpNotFound: [
    "I couldn't find an answer to that in the guide yet. Try other words, or browse the topics.",
    'لم أجد جواباً عن هذا في الدليل بعد. جرّب كلمات أخرى، أو تصفح المواضيع.',
  ],
  helpOpenHint: ['Ask the assistant (F1)', 'اسأل المساعد (F1)'],
  helpRelated: ['Related questions', 'أسئلة قريبة'],
  helpSend: ['Send', 'إرسال'],
  helpShowMe: ['Show me', 'أرني'],
  helpSuggested: ['Suggested for this page', 'مقترح لهذه الصفحة'],
  helpWelcomeBody: [
    'Your shop has no categories or products yet. Follow these steps in order, and tap “Show me” next to a step to see where it is on the screen.',
    'ليس في محلك أصناف ولا مواد بعد. اتبع هذه الخطوات بالترتيب، واضغط «أرني» بجانب أي خطوة لترى مكانها على الشاشة.',
  ],
  helpWelcomeGym: [
    'Sign up your first member: follow these steps in order, and tap “Show me” next to a step to see where it is on the screen.',
    'سجّل أول عضو عندك: اتبع هذه الخطوات بالترتيب، واضغط «أرني» بجانب أي خطوة لترى مكانها على الشاشة.',
  ],
  helpWelcomeTitle: ["Welcome! Let's set up your shop", 'أهلاً بك! لنجهّز محلك'],
});

import { defineTexts } from '../i18n/texts.ts';

export const loginTexts = defineTexts({
  createAccount: ['Create account and start', 'إنشاء الحساب والبدء'],
  firstAccount: ['Welcome', 'أهلاً بك'],
  firstAccountHint: [
    'This is the first start. Choose a name and a password for the administrator, who may do everything.',
    'هذا أول تشغيل. اختر اسماً وكلمة مرور للمدير، فهو صاحب كل الصلاحيات.',
  ],
  nothingTyped: ['Enter the username and the password.', 'أدخل اسم المستخدم وكلمة المرور.'],
  otherUser: ['Another user', 'مستخدم آخر'],
  password: ['Password', 'كلمة المرور'],
  signIn: ['Sign in', 'تسجيل الدخول'],
  signingIn: ['Signing in', 'جارٍ تسجيل الدخول'],
  username: ['Username', 'اسم المستخدم'],
});

import { defineTexts } from '../../core/i18n/texts.ts';

export const settingsTexts = defineTexts({
  settingsSubtitle: ['Manage your app preferences and data.', 'إدارة تفضيلات البرنامج وبياناته.'],
  settingsTabGeneral: ['General', 'عام'],
  settingsTabHardware: ['Hardware & Devices', 'الأجهزة والمعدات'],
  settingsTabInvoice: ['Invoice', 'الفاتورة'],
  settingsTabUsers: ['Users & Access', 'المستخدمون والصلاحيات'],
  settingsTabWhatsNew: ["What's New", 'ما الجديد'],
  settingsTitle: ['Settings', 'الإعدادات'],
  saveSettings: ['Save Settings', 'حفظ الإعدادات'],
  whatsNewDesc: [
    'The update notes for the version of Sarvo running on this machine.',
    'ملاحظات التحديث لإصدار سرفو الذي يعمل على هذا الجهاز.',
  ],
  whatsNewEmpty: [
    'This version was installed without update notes. The next update will show them here.',
    'ثُبّت هذا الإصدار دون ملاحظات تحديث. ستظهر هنا مع التحديث القادم.',
  ],
  whatsNewRunningVersion: ['Running version', 'الإصدار الحالي'],
  whatsNewSection: ['What changed in this version', 'ما تغيّر في هذا الإصدار'],
});

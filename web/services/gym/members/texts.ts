import { defineTexts } from '../../../core/i18n/texts.ts';
import { gymTexts } from '../texts.ts';

export const memberListTexts = defineTexts({
  ...gymTexts,
  gymAddress: ['Address', 'العنوان'],
  gymAgeYears: ['{n|year|years}', '{n|سنة واحدة|سنتان|سنوات|سنة}'],
  gymBirthDate: ['Birth date', 'تاريخ الميلاد'],
  gymEmergencyName: ['Emergency contact name', 'اسم جهة الطوارئ'],
  gymEmergencyPhone: ['Emergency contact phone', 'هاتف جهة الطوارئ'],
  gymExtraInfo: ['More details (optional)', 'تفاصيل أخرى (اختياري)'],
  gymGender: ['Gender', 'الجنس'],
  gymGender_FEMALE: ['Female', 'أنثى'],
  gymGender_MALE: ['Male', 'ذكر'],
  gymHealthNotes: ['Health notes', 'ملاحظات صحية'],
  gymHealthNotesHint: [
    'Injuries, conditions, anything the trainer should know',
    'إصابات أو حالات أو أي شيء ينبغي أن يعرفه المدرّب',
  ],
  gymMembersSub: ['Everyone with a subscription, and their status', 'كل المشتركين وحالة اشتراكهم'],
  gymNewMember: ['New member', 'عضو جديد'],
  gymNoMembers: ['No members yet.', 'لا يوجد أعضاء بعد.'],
  gymNoMatch: ['No member matches.', 'لا يوجد عضو مطابق.'],
  gymNotes: ['Notes', 'ملاحظات'],
  gymProfileSaveFailed: [
    'The member was added, but the extra details were not saved. Add them from the member card.',
    'أُضيف العضو، لكن التفاصيل الأخرى لم تُحفظ. أضفها من بطاقة العضو.',
  ],
  gymSaveAndSubscribe: ['Save and subscribe', 'حفظ واشتراك'],
  gymSearchPlaceholder: ['Search by name or phone…', 'البحث بالاسم أو الهاتف…'],
});

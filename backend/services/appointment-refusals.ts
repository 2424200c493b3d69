import type { Text } from '../../domain/language.ts';
import { type Refusal, refuse } from '../core/refusal.ts';

const refusals = {
  APPOINTMENT_NAME_REQUIRED: [400, ['Write the customer’s name', 'اكتب اسم الزبون']],
  APPOINTMENT_TIME_REQUIRED: [400, ['Pick the day and time', 'اختر اليوم والوقت']],
  APPOINTMENT_CLIENT_NOT_FOUND: [404, ['That customer was deleted', 'هذا الزبون محذوف']],
  APPOINTMENT_WORKER_REQUIRED: [400, ['Pick the barber first', 'اختر الحلاق أولاً']],
  APPOINTMENT_WORKER_NOT_FOUND: [404, ['That barber is no longer active', 'هذا الحلاق لم يعد يعمل']],
  APPOINTMENT_DONE: [400, ['A finished visit can’t be changed', 'لا يمكن تعديل زيارة منتهية']],
  APPOINTMENT_HAS_SALE: [400, ['This visit already has a sale', 'لهذه الزيارة فاتورة بالفعل']],
  APPOINTMENT_HOURS_INVALID: [
    400,
    ['Closing time must be after opening time', 'يجب أن يكون وقت الإغلاق بعد وقت الفتح'],
  ],
  APPOINTMENT_SLOT_INVALID: [400, ['Pick a grid step from the list', 'اختر خطوة الجدول من القائمة']],
} as const satisfies Record<string, [number, Text]>;

export function appointmentRefusal(code: keyof typeof refusals): Refusal {
  const [status, text] = refusals[code];
  return refuse(status, code, text);
}

import {
  type RepairAccessory,
  type RepairStatus,
  type RepairTicket,
  type RepairTicketRequest,
  accessoriesIn,
  repairAccessories,
} from '../../../domain/records/repair-ticket.ts';

export type TextField =
  | 'customerName'
  | 'customerPhone'
  | 'deviceBrand'
  | 'deviceModel'
  | 'deviceSerial'
  | 'reportedFault'
  | 'conditionNotes'
  | 'technician'
  | 'diagnosisNotes'
  | 'workDone';

/** A ticket as it is typed. */
export interface RepairTicketForm extends Record<TextField, string> {
  accessories: readonly RepairAccessory[];
  estimatedCost: number | null;
  depositAmount: number | null;
  currencyMode: string;
  promisedAt: string;
}

export const toForm = (ticket: Partial<RepairTicket>, baseCurrency: string): RepairTicketForm => ({
  customerName: ticket.customerName ?? '',
  customerPhone: ticket.customerPhone ?? '',
  deviceBrand: ticket.deviceBrand ?? '',
  deviceModel: ticket.deviceModel ?? '',
  deviceSerial: ticket.deviceSerial ?? '',
  reportedFault: ticket.reportedFault ?? '',
  conditionNotes: ticket.conditionNotes ?? '',
  technician: ticket.technician ?? '',
  diagnosisNotes: ticket.diagnosisNotes ?? '',
  workDone: ticket.workDone ?? '',
  accessories: accessoriesIn(ticket.accessories),
  estimatedCost: ticket.estimatedCost ?? null,
  depositAmount: ticket.depositAmount ?? null,
  currencyMode: ticket.currencyMode || baseCurrency,
  promisedAt: ticket.promisedAt?.slice(0, 10) ?? '',
});

/** Empty texts are left out. */
export function toRequest({ accessories, promisedAt, ...form }: RepairTicketForm): RepairTicketRequest {
  const filled = Object.entries(form).filter(([, value]) => value !== '');
  return {
    ...(Object.fromEntries(filled) as Partial<RepairTicketRequest>),
    customerName: form.customerName.trim(),
    ...(accessories.length && {
      accessories: repairAccessories.filter(name => accessories.includes(name)).join(','),
    }),
    promisedAt: promisedAt || null,
  };
}

/** The class of a badge. */
export const toneOf: Record<RepairStatus, string> = {
  RECEIVED: 'accent',
  IN_PROGRESS: 'info',
  WAITING_PARTS: 'warning',
  READY: 'success',
  DELIVERED: 'success',
  CANCELLED: '',
  UNREPAIRABLE: 'danger',
};

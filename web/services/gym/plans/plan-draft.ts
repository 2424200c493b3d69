import { type PlanRequest } from '../../../../domain/records/subscription.ts';

/** A plan while it is edited: fields may be empty, and what is switched off keeps its numbers. */
export interface PlanDraft extends Pick<PlanRequest, 'name' | 'durationUnit' | 'active'> {
  durationValue: number | null;
  visitLimit: number | null;
  price: number | null;
  freezeDaysAllowed: number | null;
  maxFreezes: number | null;
  graceDays: number | null;
  hasVisitLimit: boolean;
  allowFreeze: boolean;
}

type Terms = Omit<PlanRequest, 'name' | 'price' | 'active'>;

const terms = (
  durationValue: number,
  durationUnit: PlanRequest['durationUnit'],
  visitLimit: number | null,
  [freezeDaysAllowed, maxFreezes, graceDays]: [number, number, number],
): Terms => ({ durationValue, durationUnit, visitLimit, freezeDaysAllowed, maxFreezes, graceDays });

/** Ready-made plans; the first is where a new one starts. */
export const TEMPLATES = {
  gymTplMonthly: terms(1, 'MONTH', null, [7, 1, 3]),
  gymTplQuarterly: terms(3, 'MONTH', null, [15, 2, 3]),
  gymTplHalfYear: terms(6, 'MONTH', null, [30, 3, 5]),
  gymTplYearly: terms(12, 'MONTH', null, [45, 4, 7]),
  gymTplVisits12: terms(1, 'MONTH', 12, [0, 0, 0]),
  gymTplDay: terms(1, 'DAY', 1, [0, 0, 0]),
};

export type TemplateKey = keyof typeof TEMPLATES;

export const toDraft = (plan: PlanRequest): PlanDraft => ({
  ...plan,
  hasVisitLimit: plan.visitLimit !== null,
  allowFreeze: plan.freezeDaysAllowed > 0,
});

export const fromTemplate = (key: TemplateKey, name: string, price: number | null = 0): PlanDraft => ({
  ...toDraft({ ...TEMPLATES[key], name, price: 0, active: true }),
  price,
});

export function toPlan(draft: PlanDraft): PlanRequest {
  const { hasVisitLimit, allowFreeze, ...plan } = draft;
  return {
    ...plan,
    name: plan.name.trim(),
    durationValue: plan.durationValue ?? 0,
    price: plan.price ?? 0,
    visitLimit: (hasVisitLimit && plan.visitLimit) || null,
    freezeDaysAllowed: (allowFreeze && plan.freezeDaysAllowed) || 0,
    maxFreezes: allowFreeze ? Math.max(1, plan.maxFreezes ?? 0) : 0,
    graceDays: plan.graceDays ?? 0,
  };
}

import { Component, type OnInit, computed, inject, input, output, signal } from '@angular/core';
import { type SubscriptionPlan } from '../../../../domain/records/subscription.ts';
import { periodEnd } from '../../../../domain/subscriptions.ts';
import { SubscriptionService } from '../../../api/subscription-service.ts';
import { CurrencyLabelPipe } from '../../../core/currency/currency-label.ts';
import { CurrencyService } from '../../../core/currency/currency-service.ts';
import { errorText } from '../../../core/http/api-error.ts';
import { Attempt } from '../../../core/http/attempt.ts';
import { Edit } from '../../../core/http/edit.ts';
import { Sending } from '../../../core/http/sending.ts';
import { injectTexts } from '../../../core/i18n/translation-service.ts';
import { shopToday } from '../../../core/shop/shop-day.ts';
import { CheckedForm } from '../../../core/ui/checked-form.ts';
import { dayText } from '../../../core/ui/day.ts';
import { Dialog } from '../../../core/ui/dialog.ts';
import { FieldProblem } from '../../../core/ui/field-problem.ts';
import { NumberField } from '../../../core/ui/number-field.ts';
import { unitKey } from '../standing.ts';
import { type PlanDraft, TEMPLATES, type TemplateKey, fromTemplate, toDraft, toPlan } from './plan-draft.ts';
import { Stepper } from './stepper.ts';
import { planTexts } from './texts.ts';

/** Adds a plan, or changes the one given. */
@Component({
  selector: 'app-plan-dialog',
  imports: [CheckedForm, CurrencyLabelPipe, Dialog, FieldProblem, NumberField, Stepper],
  templateUrl: './plan-dialog.html',
  styles: `
    fieldset {
      display: grid;
      gap: var(--space-2);
      padding: 0;
      border: 0;
    }
    legend {
      margin-block-end: var(--space-2);
      font-weight: 600;
    }
    .row {
      flex-wrap: wrap;
    }
  `,
})
export class PlanDialog implements OnInit {
  readonly plan = input.required<SubscriptionPlan | null>();
  readonly saved = output();
  readonly closed = output();

  private readonly attempt = new Attempt('plan');
  private readonly edit = computed(
    () =>
      new Edit(this.plan(), (plan: SubscriptionPlan) => toPlan(toDraft(plan)), [
        { fields: ['name'], label: this.t('gymPlanName') },
        { fields: ['price'], label: this.t('gymPrice') },
        { fields: ['durationValue', 'durationUnit'], label: this.t('gymDuration') },
      ]),
  );
  private readonly service = inject(SubscriptionService);

  protected readonly t = injectTexts(planTexts);
  protected readonly base = inject(CurrencyService).getBaseCurrency();
  protected readonly templates = Object.keys(TEMPLATES) as TemplateKey[];
  protected readonly sending = new Sending();
  protected readonly draft = signal(fromTemplate('gymTplMonthly', ''));

  protected readonly exampleEnd = computed(() => {
    const { durationValue, durationUnit } = this.draft();
    if (!durationValue || durationValue < 1 || durationValue > 5000) return '';
    return dayText(periodEnd(shopToday(), { durationValue: Math.floor(durationValue), durationUnit }));
  });

  protected readonly summary = computed(() => {
    const plan = toPlan(this.draft());
    const { durationValue, visitLimit, freezeDaysAllowed: days, maxFreezes: times, graceDays: n } = plan;
    return [
      this.t(unitKey(plan), { n: durationValue }),
      visitLimit ? this.t('gymVisitCount', { n: visitLimit }) : this.t('gymSummaryUnlimited'),
      days ? this.t('gymSummaryFreeze', { days, times }) : this.t('gymSummaryNoFreeze'),
      n ? this.t('gymSummaryGrace', { n }) : this.t('gymSummaryNoGrace'),
    ].join(' · ');
  });

  ngOnInit(): void {
    const plan = this.plan();
    if (plan) this.draft.set(toDraft(plan));
    else this.apply('gymTplMonthly');
  }

  protected change(change: Partial<PlanDraft>): void {
    this.draft.update(draft => ({ ...draft, ...change }));
  }

  protected apply(template: TemplateKey): void {
    this.draft.update(({ price }) => fromTemplate(template, this.t(template), price));
  }

  protected limitVisits(hasVisitLimit: boolean): void {
    this.change({ hasVisitLimit, ...(hasVisitLimit && { visitLimit: this.draft().visitLimit || 12 }) });
  }

  protected allowFreeze(allowFreeze: boolean): void {
    const { freezeDaysAllowed, maxFreezes } = this.draft();
    const numbers = { freezeDaysAllowed: freezeDaysAllowed || 7, maxFreezes: maxFreezes || 1 };
    this.change({ allowFreeze, ...(allowFreeze && numbers) });
  }

  protected save(): void {
    const plan = this.plan();
    const request = toPlan(this.draft());
    this.sending.send(
      plan
        ? this.service.updatePlan(plan.id, this.edit(), request)
        : this.service.createPlan(request, this.attempt),
      () => this.saved.emit(),
      error => errorText(error, this.t('gymActionFailed')),
    );
  }
}

import { Component, computed, inject, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { map, timer } from 'rxjs';
import { injectTexts, TranslationService } from '../core/i18n/translation-service.ts';
import { CheckedForm } from '../core/ui/checked-form.ts';
import { Combobox } from '../core/ui/combobox.ts';
import { Confirm } from '../core/ui/confirm.ts';
import { DateField } from '../core/ui/date-field.ts';
import { DayPipe } from '../core/ui/day.ts';
import { Dialog } from '../core/ui/dialog.ts';
import { EmptyState } from '../core/ui/empty-state.ts';
import { ErrorDialog } from '../core/ui/error-dialog.ts';
import { FieldProblem } from '../core/ui/field-problem.ts';
import { Filters } from '../core/ui/filters.ts';
import { Icon } from '../core/ui/icon.ts';
import { ImportProgressDialog } from '../core/ui/import-progress-dialog.ts';
import { ListView } from '../core/ui/list-view.ts';
import { MoneyInputWidget } from '../core/ui/money-input.ts';
import { PageHead } from '../core/ui/page-head.ts';
import { PageHelpBannerWidget } from '../core/ui/page-help-banner.ts';
import { PeriodPicker } from '../core/ui/period-picker.ts';
import { type Period } from '../core/ui/period.ts';
import { Popover } from '../core/ui/popover.ts';
import { SearchBox } from '../core/ui/search-box.ts';
import { ServerList } from '../core/ui/server-list.ts';
import { Spinner } from '../core/ui/spinner.ts';
import { Tab, Tabs } from '../core/ui/tabs.ts';
import { Toast } from '../core/ui/toast.ts';
import { galleryTexts } from './texts.ts';

const PRODUCTS = [
  { name: ['Olive oil, 1 l', 'زيت زيتون 1 لتر'], code: '6211002345011', price: '85,000', stock: 42 },
  {
    name: ['Ground coffee with cardamom, 500 g', 'قهوة مطحونة بالهيل 500 غ'],
    code: '6211004410528',
    price: '112,500',
    stock: 6,
  },
  { name: ['Basmati rice, 5 kg', 'أرز بسمتي 5 كغ'], code: '6211009930147', price: '94,000', stock: 0 },
  { name: ['Sparkling water', 'مياه غازية'], code: '', price: '4,500', stock: 180 },
];

const PAGE = 3;

/** Every piece that screens are built from, for developers. */
@Component({
  selector: 'app-gallery',
  imports: [
    PeriodPicker,
    PageHead,
    ListView,
    Filters,
    FieldProblem,
    DayPipe,
    DateField,
    CheckedForm,
    Combobox,
    Dialog,
    EmptyState,
    ErrorDialog,
    FormsModule,
    Icon,
    ImportProgressDialog,
    MoneyInputWidget,
    PageHelpBannerWidget,
    Popover,
    SearchBox,
    Spinner,
    Toast,
    Tab,
    Tabs,
  ],
  templateUrl: './gallery.html',
  styleUrl: './gallery.css',
})
export class Gallery {
  protected readonly t = injectTexts(galleryTexts);
  protected readonly translation = inject(TranslationService);
  protected readonly confirm = inject(Confirm);

  protected readonly kinds = ['all', 'inStock', 'outOfStock'] as const;
  protected readonly isOffline = signal(false);
  protected readonly list = new ServerList({
    query: { search: '', kind: 'all' as (typeof this.kinds)[number], page: 0 },
    load: ({ search, kind, page }) =>
      timer(600).pipe(
        map(() => {
          if (this.isOffline()) throw new Error();
          const found = this.named(search).filter(
            ({ stock }) => kind === 'all' || !stock === (kind === 'outOfStock'),
          );
          return {
            content: found.slice(page * PAGE, (page + 1) * PAGE),
            totalElements: found.length,
            totalPages: Math.ceil(found.length / PAGE),
          };
        }),
      ),
    explain: () => this.t('connectionLost'),
  });
  protected readonly period = signal<Period>('thisMonth');
  protected readonly day = signal('');
  protected readonly now = new Date();
  protected readonly name = signal('');
  protected readonly found = computed(() => this.named(this.find()));
  protected readonly shown = signal<'form' | 'busy' | 'error' | 'import' | 'toast' | null>(null);
  protected readonly find = signal('');
  protected readonly amount = signal<number | null>(1284500);

  constructor() {
    this.list.load();
  }

  protected async askDelete(name: string): Promise<void> {
    const yes = await this.confirm.ask({
      title: this.t('deleteTitle', { name }),
      text: this.t('deleteText'),
      action: this.t('delete'),
      danger: true,
    });
    if (yes) this.shown.set('toast');
  }

  private named(text: string) {
    const language = this.translation.language() === 'ar' ? 1 : 0;
    return PRODUCTS.map(product => ({ ...product, name: product.name[language] })).filter(product =>
      product.name.toLowerCase().includes(text.trim().toLowerCase()),
    );
  }
}

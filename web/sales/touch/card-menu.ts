import { Component, computed, inject, input, output } from '@angular/core';
import { PhotoCaptureDialog, ProductImageService } from '../../catalogue/shared/pictures.ts';
import { injectTexts } from '../../core/i18n/translation-service.ts';
import { PermissionsService } from '../../core/session/permissions-service.ts';
import { Icon, type IconName } from '../../core/ui/icon.ts';
import { type QuickPickCard } from './cards.ts';
import { touchTexts } from './texts.ts';

/** A picture of the product shows on all its cards that have none of their own. */
export type PictureLevel = 'product' | 'packaging';

export type CardAction = { do: 'price' | 'view' } | { do: 'choose' | 'take' | 'remove'; level: PictureLevel };

interface Entry {
  icon: IconName;
  text: string;
  action: CardAction;
}

/** What can be changed about a card. */
@Component({
  selector: 'app-card-menu',
  imports: [Icon],
  template: `
    <div class="menu">
      @for (entry of entries(); track entry.text) {
        <button
          type="button"
          class="menu-item"
          [class.danger]="entry.action.do === 'remove'"
          (click)="chosen.emit(entry.action)"
        >
          <svg [icon]="entry.icon"></svg>{{ entry.text }}
        </button>
      }
    </div>
  `,
})
export class CardMenu {
  readonly card = input.required<QuickPickCard>();
  /** Of a card that stands for one packaging among several; else empty. */
  readonly packagingLabel = input.required<string>();
  readonly hasPicture = input.required<boolean>();
  readonly chosen = output<CardAction>();

  private readonly images = inject(ProductImageService);
  private readonly permissions = inject(PermissionsService);
  private readonly t = injectTexts(touchTexts);

  protected readonly entries = computed<Entry[]>(() => {
    const { product, packaging } = this.card();
    const label = this.packagingLabel();
    const entries: Entry[] = [];
    if (this.permissions.hasPermission('EDIT_CARD_PRICE') && packaging)
      entries.push({ icon: 'pencil', text: this.t('editPrice'), action: { do: 'price' } });
    if (this.hasPicture())
      entries.push({ icon: 'image', text: this.t('productImageView'), action: { do: 'view' } });
    if (!this.permissions.hasPermission('EDIT_CARD_IMAGE')) return entries;
    return [
      ...entries,
      ...(label ? this.pictureEntries('packaging', label, this.images.hasPackagingImage(packaging?.id)) : []),
      ...this.pictureEntries(
        'product',
        label && this.t('productImageAllUnits'),
        this.images.hasImage(product.id),
      ),
    ];
  });

  private pictureEntries(level: PictureLevel, of: string, hasOne: boolean): Entry[] {
    const named = (text: string) => (of ? `${text} — ${of}` : text);
    const entries: Entry[] = [
      {
        icon: 'image',
        text: named(this.t(hasOne ? 'productImageChange' : 'productImageSet')),
        action: { do: 'choose', level },
      },
    ];
    if (PhotoCaptureDialog.isSupported)
      entries.push({
        icon: 'camera',
        text: named(this.t('productImageTake')),
        action: { do: 'take', level },
      });
    if (hasOne)
      entries.push({
        icon: 'trash2',
        text: named(this.t('productImageRemove')),
        action: { do: 'remove', level },
      });
    return entries;
  }
}

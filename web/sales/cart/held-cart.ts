import { type ShopCurrencies, rateFor } from '../../../domain/money.ts';
import { type DiscountType } from '../../../domain/pricing.ts';
import { type Catalogue } from '../../catalogue/shared/catalogue.ts';
import { type CartMoney } from '../../core/currency/typed-money.ts';
import { shopToday } from '../../core/shop/shop-day.ts';
import { type Cart, type CartLine, emptyCart, emptyLine, soldLines } from './cart.ts';

/** A cart as it is kept on the device while another one is being served. */
export interface HeldCart {
  id: string;
  slot: number;
  savedAt: string;
  /** What the amounts below are in. */
  currencyMode: string;
  /** That currency's rate; for the base currency the shared one. */
  currencyRate: number;
  clientId: number | null;
  clientName: string | null;
  priceListId: number | null;
  discountType: DiscountType;
  discountValue: number | null;
  saleNote: string;
  paidAmountInput: number | null;
  amountToCharge: number | null;
  saleDate: string;
  lines: HeldCartLine[];
}

export interface HeldCartLine {
  productId: string;
  quantity: number | null;
  packagingId: number | null;
  sellingPriceOverride: number | null;
  customName: string | null;
  costOverride: number | null;
  /** Says which line is gone when the product is. */
  productName: string | null;
}

const heldRate = ({ code, shop }: CartMoney): number =>
  code === shop.base ? shop.rate : rateFor(shop, code);

export function hold(cart: Cart, catalogue: Catalogue, now: Date): HeldCart {
  return {
    id: cart.id,
    slot: cart.slot,
    savedAt: now.toISOString(),
    currencyMode: cart.money.code,
    currencyRate: heldRate(cart.money),
    clientId: cart.client?.id ?? null,
    clientName: cart.client?.name ?? null,
    priceListId: cart.priceList?.id ?? null,
    discountType: cart.discount.type,
    discountValue: cart.discount.value ?? null,
    saleNote: cart.note,
    paidAmountInput: cart.paid,
    amountToCharge: cart.amountToCharge,
    saleDate: cart.date ?? shopToday(now),
    lines: soldLines(cart).map(line => ({
      productId: String(line.productId),
      quantity: line.quantity,
      packagingId: line.packagingId,
      sellingPriceOverride: line.price,
      customName: line.customName,
      costOverride: line.cost,
      productName: catalogue.get(line.productId)?.name ?? null,
    })),
  };
}

/** The shop's currencies with the rate that a held cart was made at. */
function ratesOf({ currencyMode: code, currencyRate: rate }: HeldCart, shop: ShopCurrencies): ShopCurrencies {
  if (code === shop.base || code === shop.second) return { ...shop, rate };
  const own = shop.extras.find(extra => extra.code === code) ?? { code, rateUnit: shop.rateUnit };
  return { ...shop, extras: [...shop.extras.filter(extra => extra !== own), { ...own, rate }] };
}

const restoredLine = (held: HeldCartLine): CartLine => ({
  ...emptyLine(),
  productId: Number(held.productId),
  quantity: held.quantity,
  packagingId: held.packagingId,
  price: held.sellingPriceOverride,
  customName: held.customName,
  cost: held.costOverride,
});

/**
 * The cart as it was, in the money it was held in; of its client only the name is known, and its price list is read
 * afresh. `gone` names what is no longer sold.
 */
export function restore(
  held: HeldCart,
  catalogue: Catalogue,
  shop: ShopCurrencies,
  today: string,
): { cart: Cart; gone: string[] } {
  const isThere = ({ productId, packagingId }: HeldCartLine) => {
    const product = catalogue.get(Number(productId));
    return !!product && (packagingId === null || product.packagings.some(({ id }) => id === packagingId));
  };
  const lines = held.lines.filter(isThere).map(restoredLine);
  const cart = emptyCart({
    id: held.id,
    slot: held.slot,
    money: { code: held.currencyMode, shop: ratesOf(held, shop) },
    client: held.clientId ? { id: held.clientId, name: held.clientName ?? '' } : null,
    discount: { type: held.discountType ?? 'NONE', value: held.discountValue },
    note: held.saleNote ?? '',
    paid: held.paidAmountInput ?? null,
    amountToCharge: held.amountToCharge ?? null,
    date: held.saleDate && held.saleDate !== today ? held.saleDate : null,
    ...(lines.length && { lines }),
  });
  const gone = held.lines.filter(line => !isThere(line)).map(line => line.productName || line.productId);
  return { cart, gone };
}

import { type ShopCurrencies, round6, sumOf } from '../../domain/money.ts';
import type { StockReason } from '../../domain/records/stock.ts';
import { insert, one, run } from '../core/db.ts';
import { fromBase, rateInForce, toBase } from '../core/rates.ts';
import { type Account, ACCOUNTS } from './accounts.ts';
import { type BatchShare, batchesFor, moveBatches } from './batches.ts';
import { type Holding, bookValue } from './book-value.ts';
import { type LotShare, boughtSince, consignedPart, lotsFor, moveLots } from './consigned.ts';
import type { Line } from './lines.ts';
import { costOfUndone, costWithout, remainderOf } from './origin.ts';

export interface StockMove {
  product: number;
  reason: StockReason;
  /** In base units; what leaves is negative. */
  quantity: number;
  /** The part of `quantity` that belongs to consignors and has no value here. Left out, `consignedPart` decides. */
  consigned?: number;
  /** The lots that it concerns, where these don't follow. */
  lots?: readonly LotShare[];
  /** What the goods are worth. Left out when goods leave: they go at what they are held at. */
  value?: number;
  /** Made from what else the posting takes, and worth as much as that. */
  isMade?: boolean;
  /** The account that the value comes from or goes to; without it, the posting's other entries do that. */
  against?: Account;
  /** An undo: what the shelf's value changes by, the opposite of what it was when these goods moved the other way. */
  back?: number;
  /** Cost of one unit in the product's pricing currency, where goods come in at a new cost. */
  unitCost?: number;
  /** Of what comes in; of what goes back to a supplier, the day it came in with. */
  expiryDate?: string | null;
  /**
   * Nothing moves: `value` is what the goods of `purchaseLine` cost more or less than was thought. This is the difference
   * of one, in the product's pricing currency.
   */
  corrects?: number;
  /** The very batches to move; otherwise those that expire first. */
  batches?: readonly BatchShare[];
  note?: string | null;
  saleLine?: number;
  purchaseLine?: number;
  consignmentItem?: number;
  reference?: number;
  shareholder?: number;
}

interface Shelf {
  quantity: number;
  consigned: number;
  stockValue: number;
  costPrice: number;
  pricingCurrency: string | null;
}

export interface MovedStock {
  /** What came to the shelf was worth; below 0 what left cost, with what consignors get for theirs. */
  value: number;
  lines: Line[];
}

/** What was sold beyond the stock gets its cost when missing goods come in. */
const COST_LEARNT_LATER = {
  account: ACCOUNTS.costOfGoods,
  text: 'journalInventoryDiscrepancyOffset',
} as const;

/** Moves a product's stock, keeps its running figures, and answers the lines that follow. */
export function moveStock(
  posting: number,
  move: StockMove,
  shop: ShopCurrencies,
  feedNumber: number,
): MovedStock {
  const shelf = one<Shelf>(
    `SELECT quantity, consigned, stock_value AS stockValue, cost_price AS costPrice, pricing_currency AS pricingCurrency
     FROM products WHERE id = :product`,
    { product: move.product },
  )!;
  const consigned = consignedPart(move, shelf.consigned);
  const lots = lotsFor(move, consigned);
  const bought = boughtSince(lots, move.saleLine);
  const toLots = round6(consigned - sumOf(bought, part => part.quantity));
  const paid = sumOf(bought, part => part.value);
  const change = round6(move.quantity - toLots);
  const held = { amount: round6(shelf.quantity - shelf.consigned), value: shelf.stockValue };
  const undone = move.back && change > 0 ? costOfUndone(move.product, move, change) : 0;
  const worth = paid || undone ? worthOf(move, round6(paid - undone)) : move;
  const remainder =
    move.corrects === undefined ? undefined : remainderOf(move.purchaseLine!, move.product, held.amount);
  const booked = remainder
    ? Math.max(round6(move.value! * remainder.share), -held.value)
    : bookedValue(shelf, held, change, worth, shop);
  const own = { amount: round6(held.amount + change), value: round6(held.value + booked) };
  const quantity = round6(shelf.quantity + move.quantity);
  run(
    `UPDATE products SET quantity = :quantity, consigned = :consigned, stock_value = :value, cost_price = :cost,
            changed_seq = :feedNumber WHERE id = :product`,
    {
      product: move.product,
      quantity,
      consigned: round6(shelf.consigned + toLots),
      value: own.value,
      cost: newCost(shelf, held.amount, change, own, worth, remainder?.weight),
      feedNumber,
    },
  );
  if (quantity > 0) restore(move.product, feedNumber);
  const value = move.value ?? round6(booked - paid);
  const id = writeMove(posting, { ...move, consigned }, { value, booked }, shelf);
  moveBatches(id, move.batches ?? batchesFor(move));

  // An undone purchase takes its value back out of the shelf; a part of it may have left with what was sold since.
  const astray = move.back === undefined || change > 0 ? undone : round6(move.back - booked);
  const lines: Line[] = [
    { account: ACCOUNTS.inventory, value: booked },
    { ...COST_LEARNT_LATER, value: value + paid - booked - astray },
    { account: ACCOUNTS.differences, value: astray },
    ...moveLots(id, move, lots, bought),
  ];
  if (move.against) lines.push({ account: move.against, value: -value });
  return { value: round6(value - sumOf(lots, part => part.owed)), lines };
}

/** A move of goods that are worth more than it says. */
const worthOf = (move: StockMove, more: number): StockMove => ({
  ...move,
  value: round6((move.value ?? 0) + more),
  back: move.back === undefined ? undefined : round6(move.back + more),
  unitCost:
    move.unitCost && move.back && more < 0 ? round6(move.unitCost * (1 + more / move.back)) : move.unitCost,
});

/** Goods that were made, at what went into them. */
export function madeGoods(
  move: StockMove,
  used: readonly { value: number }[],
  shop: ShopCurrencies,
): StockMove {
  const value = round6(-used.reduce((sum, part) => sum + part.value, 0));
  const currency =
    one<{ code: string | null }>('SELECT pricing_currency AS code FROM products WHERE id = :product', {
      product: move.product,
    })!.code ?? shop.base;
  const unitCost = value / move.quantity;
  return {
    ...move,
    value,
    unitCost: round6(fromBase(shop, unitCost, currency, rateInForce(shop, currency))),
  };
}

/** A removed product that goods come back of is in the shop again: nobody could sell or count them otherwise. */
const restore = (product: number, feedNumber: number): number =>
  run(
    `UPDATE products SET deleted_at = NULL, created_seq = :feedNumber WHERE id = :product AND deleted_at IS NOT NULL`,
    { product, feedNumber },
  );

function bookedValue(
  shelf: Shelf,
  held: Holding,
  change: number,
  move: StockMove,
  shop: ShopCurrencies,
): number {
  if (move.back !== undefined) {
    const rest = { amount: round6(held.amount + change), value: round6(held.value + move.back) };
    if (isSound(rest)) return round6(move.back);
    if (move.purchaseLine && rest.amount > 0) return withoutGoodsOf(move, held, change);
  }
  const beyondStock = change < 0 && change + held.amount < 0;
  const value = move.value ?? (beyondStock ? change * baseCost(shelf, shop) : 0);
  return bookValue(held, { amount: change, value });
}

/** Whether a shelf can stand at this: empty it has no value, otherwise quantity and value have the same sign. */
const isSound = ({ amount, value }: Holding): boolean =>
  amount === 0 ? value === 0 : Math.sign(amount) * value >= 0;

/** Goods went out at a price that an undone purchase had a part in: those that stay are worth what the others cost. */
function withoutGoodsOf({ product, purchaseLine, back }: StockMove, held: Holding, change: number): number {
  const { share } = remainderOf(purchaseLine!, product, held.amount);
  const others = { amount: held.amount + change * share, value: held.value + back! * share };
  const stays = Math.max(0, (others.value * (held.amount + change)) / others.amount);
  return round6(stays - held.value);
}

function baseCost(shelf: Shelf, shop: ShopCurrencies): number {
  const currency = shelf.pricingCurrency ?? shop.base;
  return shelf.costPrice ? toBase(shop, shelf.costPrice, currency, rateInForce(shop, currency)) : 0;
}

/** The average cost in the product's own currency. What leaves doesn't change it, unless it goes back as it came. */
function newCost(
  shelf: Shelf,
  heldQuantity: number,
  change: number,
  own: Holding,
  move: StockMove,
  correctedWeight = 0,
): number {
  const { unitCost, corrects, back, purchaseLine } = move;
  // Only goods of consignors came or left.
  if (change === 0 && move.quantity !== 0) return shelf.costPrice;
  const isEmptied = own.amount <= 0 && change < 0;
  if (change < 0 && back !== undefined && purchaseLine) {
    const cost = costWithout(purchaseLine, move.product, isEmptied);
    if (cost !== undefined) return cost;
  }
  if (isEmptied) return shelf.costPrice;
  const isAverage = own.amount > 0 && !shelf.pricingCurrency;
  if (corrects !== undefined && !isAverage) {
    return Math.max(0, round6(shelf.costPrice + corrects * correctedWeight));
  }
  if (move.value === undefined || own.amount <= 0) return unitCost ?? shelf.costPrice;
  if (isAverage) return round6(Math.max(own.value, 0) / own.amount);
  if (unitCost === undefined || (change < 0 && back === undefined)) return shelf.costPrice;
  if (change === 0) return unitCost;
  const isCutOff = change < 0 && round6(own.value - shelf.stockValue) !== back;
  // What the shelf couldn't give back had a part in the cost price, too.
  if (isCutOff && shelf.stockValue > 0) {
    return round6((shelf.costPrice * own.value * heldQuantity) / (own.amount * shelf.stockValue));
  }
  const before = Math.max(heldQuantity, 0);
  const cost = (before * shelf.costPrice + change * unitCost) / (before + change || 1);
  return cost > 0 || change > 0 ? round6(cost) : shelf.costPrice;
}

const writeMove = (
  posting: number,
  move: StockMove,
  worth: { value: number; booked: number },
  { costPrice, pricingCurrency }: Shelf,
): number =>
  insert(
    `INSERT INTO stock_moves (posting_id, product_id, reason, quantity, consigned, value, book_value, against, unit_cost,
       cost_before, pricing_currency, note, sale_line_id, purchase_line_id, consignment_item_id, reference_id, shareholder_id)
     VALUES (:posting, :product, :reason, :quantity, :consigned, :value, :booked, :against, :unitCost,
       :costBefore, :pricingCurrency, :note, :saleLine, :purchaseLine, :consignmentItem, :reference, :shareholder)`,
    {
      posting,
      product: move.product,
      reason: move.reason,
      quantity: round6(move.quantity),
      consigned: move.consigned ?? 0,
      ...worth,
      against: move.against ?? null,
      unitCost: move.unitCost ?? costPrice,
      costBefore: move.purchaseLine ? costPrice : null,
      pricingCurrency,
      note: move.note ?? null,
      saleLine: move.saleLine ?? null,
      purchaseLine: move.purchaseLine ?? null,
      consignmentItem: move.consignmentItem ?? null,
      reference: move.reference ?? null,
      shareholder: move.shareholder ?? null,
    },
  );

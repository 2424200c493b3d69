import type { FastifyReply, FastifyRequest } from 'fastify';
import { type Actor, can } from './http.ts';

/** What answers call the costs that the shop holds, and what follows from them. */
const NAMES = [
  'costPrice',
  'unitCost',
  'unitCostBase',
  'netImpactBase',
  'totalCost',
  'totalProfit',
  'openingValue',
  'totalValueIn',
  'totalValueOut',
  'closingValue',
  'valueChange',
  'inventoryCostValue',
  'inventorySellingValue',
  'grossProfit',
  'profitMargin',
  'netProfit',
  'profit',
  'otherIncome',
  'costWithoutStock',
  'totalWastageCost',
  'totalInventoryGain',
  'todayProfit',
  'todayNetProfit',
  'todayOtherIncome',
  'todayCostWithoutStock',
  'todayWastageCost',
  'todayInventoryGain',
];
const COST = new RegExp(`"(${NAMES.join('|')})":[^,}]*`, 'g');

/** A purchase shows what its invoice says to whoever may open it. */
const INVOICES = /^\/api\/purchases\b/;

export const seesCosts = (actor: Actor | null): boolean => !!actor && can(actor, 'SHOW_COSTS');

/** The last answer, as the tills all ask for the same long list. */
let stripped = { json: '', plain: '' };

/** Many answers are built as text, so costs are taken out of the text. */
function withoutCosts(json: string): string {
  if (json !== stripped.json) stripped = { json, plain: json.replace(COST, '"$1":null') };
  return stripped.plain;
}

/** A record as the user may see it, where something other than an answer is made of it. */
export const shownTo = <Item>(actor: Actor, item: Item): Item =>
  seesCosts(actor) ? item : JSON.parse(withoutCosts(JSON.stringify(item)));

/** For the hook "onSend" of every route: only who may see costs gets any. */
export async function hideCosts(request: FastifyRequest, reply: FastifyReply, body: unknown) {
  const isJson = typeof body === 'string' && String(reply.getHeader('content-type')).includes('json');
  if (!isJson || seesCosts(request.actor) || INVOICES.test(request.url)) return body;
  return withoutCosts(body);
}

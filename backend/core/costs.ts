import { type FastifyReply, type FastifyRequest } from 'fastify';
import { COSTS } from '../../domain/permissions.ts';
import { actorOf, can } from './http.ts';

const COST = /"(costPrice|unitCostBase|netImpactBase)":[^,}]*/g;

/** The last answer, as the tills all ask for the same long list. */
let stripped = { json: '', plain: '' };

/** Costs stand in every form of a product; built as text, they are taken out of it. */
function withoutCosts(json: string): string {
  if (json !== stripped.json) stripped = { json, plain: json.replace(COST, '"$1":0') };
  return stripped.plain;
}

/** For the hook "onSend" of routes whose answers name costs. */
export async function hideCosts(request: FastifyRequest, reply: FastifyReply, body: unknown) {
  const isAnswer = typeof body === 'string' && reply.statusCode === 200;
  return isAnswer && !can(actorOf(request), ...COSTS) ? withoutCosts(body) : body;
}

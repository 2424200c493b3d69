import { expect, it } from 'vitest';
import { createServices, fakeLocalStore, refuse } from '../core/testing.ts';
import { AppointmentService } from './appointment-service.ts';

it('remembers a paid visit until the shop knows of it, also after a new start', async () => {
  fakeLocalStore();
  const sent: unknown[] = [];
  let answer: unknown = refuse(0);
  const start = () =>
    createServices(({ body }) => {
      sent.push(body);
      return answer;
    }).get(AppointmentService);

  const till = start();
  expect(await till.closePaid(7, 12)).toBe(false);
  expect([sent.length, till.isPaid(7)]).toEqual([2, true]);
  const board = start();
  expect(board.isPaid(7)).toBe(true);
  answer = {};
  await board.closeAllPaid();
  expect(sent.at(-1)).toEqual({ status: 'DONE', workerId: null, saleId: 12 });
  expect([board.isPaid(7), start().isPaid(7)]).toEqual([false, false]);

  // Somebody put the visit back into the queue, or the session ran out.
  for (const status of [409, 401]) {
    answer = refuse(status);
    expect([await board.closePaid(8, null), board.isPaid(8)]).toEqual([false, true]);
  }

  // What the shop refuses would be refused again.
  answer = refuse(400, { code: 'APPOINTMENT_HAS_SALE' });
  expect([await board.closePaid(8, 13), board.isPaid(8)]).toEqual([false, false]);
});

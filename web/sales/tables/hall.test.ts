import { expect, it } from 'vitest';
import { type TableLayout, type TableOrder } from '../../../domain/records/table-order.ts';
import {
  arrangeInRows,
  clampToHall,
  hallDepthFor,
  placeHallTables,
  tableFootprint,
} from './hall-geometry.ts';
import { parseTableCount, reservationLate, reservationTime, seatsOf } from './seats.ts';
import { chairCountLabel, clampSeats, tableDrawing } from './table-drawing.ts';

const table = (label: number, rest: object = {}) => ({
  label: String(label),
  seats: 4,
  shape: 'SQUARE' as const,
  rotation: 0,
  x: null,
  y: null,
  ...rest,
});

it('draws a table with its chairs', () => {
  expect([0, -2, 2.5, 13, 'x', null].map(clampSeats)).toEqual([1, 1, 3, 12, 4, 4]);
  const five = tableDrawing(5, 'SQUARE');
  expect(five.width).toBe(68);
  expect(five.chairs.map(({ x, y }) => [x, y])).toEqual([[17, -9], [51, -9], [17, 71], [51, 71], [77, 31]]); // prettier-ignore
  expect(tableDrawing(3, 'ROUND').chairs.map(({ rot }) => rot)).toEqual([0, 120, 240]);
  expect([8, 12].map(seats => tableDrawing(seats, 'ROUND').chairs[0]!.w)).toEqual([23.86, 17.21]);
  expect([1, 2, 10, 11].map(count => chairCountLabel(count, 'ar'))).toEqual([
    'كرسي واحد',
    'كرسيان',
    '10 كراسي',
    '11 كرسيًا',
  ]);
});

it('keeps tables on the floor, in rows, and new ones below those that have a place', () => {
  const square = tableFootprint(4, 'SQUARE', 0);
  expect(clampToHall(5, 5, square)).toEqual({ x: 45, y: 58 });
  expect(clampToHall(999, 9000, square)).toEqual({ x: 955, y: 7942 });
  const rows = [...arrangeInRows(Array.from({ length: 10 }, (_, index) => table(index + 1))).values()];
  expect(rows.map(({ x }) => x)).toEqual([65, 183, 301, 419, 537, 655, 773, 891, 65, 183]);
  expect([rows[7]!.y, rows[8]!.y]).toEqual([78, 222]);
  expect(hallDepthFor(rows.map(row => ({ ...row, fp: square })))).toBe(560);
  const placed = placeHallTables([table(1, { x: 500, y: 300 }), table(2), table(3, { shape: 'ROUND' })]);
  expect([...placed.values()].map(({ x, y }) => [x, y])).toEqual([[500, 300], [65, 444], [184, 445]]); // prettier-ignore
});

it('seats the open orders, and shows those apart that belong to no table', () => {
  const order = (tableNumber: string, items = [{ quantity: 1 }]) => ({ tableNumber, items }) as TableOrder;
  const orders = ['2', 'b10', ' 3 ', '03', 'B2', 'a1', '2'].map(label => order(label));
  const layout = { tableCount: 3, tables: [] } as TableLayout;
  const { hall, extra } = seatsOf(layout, [...orders, order('1', [])]);
  expect(hall.map(({ state }) => state)).toEqual(['free', 'busy', 'busy']);
  expect(hall[0]!.order).not.toBeNull();
  expect(extra.map(({ label }) => label)).toEqual(['2', '03', 'a1', 'B2', 'b10']);
});

it('tells when guests are expected, and when they are late', () => {
  const booking = (time: string | null) => ({ name: 'Lina', phone: null, note: null, time });
  const now = new Date('2026-05-04T18:45:30');
  const told = [null, 'x', '2026-05-04T18:30:00', '2026-05-04T18:31:00', '2026-05-03T09:05:00'];
  expect(told.map(time => reservationTime(booking(time), now))).toEqual([
    '',
    '',
    '18:30',
    '18:31',
    '3/5 09:05',
  ]);
  expect(told.slice(0, 4).map(time => reservationLate(booking(time), now))).toEqual([0, 0, 15, 0]);
  expect([12, ' 12 ', 0, 201, 12.5, '', null].map(parseTableCount)).toEqual([12, 12, ...Array(5).fill(null)]);
});

import { expect, it, vi } from 'vitest';
import { TypeAhead } from './type-ahead.ts';

function createList() {
  const options = ['قطعة', 'برميل', 'بيضة'].map(text => ({ text, disabled: false, selected: false }));
  options[0]!.selected = true;
  const list = {
    options,
    get selectedIndex() {
      return options.findLastIndex(({ selected }) => selected);
    },
    dispatchEvent: () => true,
  } as unknown as HTMLSelectElement;
  return { list, chosen: () => options[list.selectedIndex]!.text };
}

const press = (key: string, timeStamp = 0) => ({ key, timeStamp, preventDefault() {} }) as KeyboardEvent;

it.each([
  ['the first letter', 'ب', 150, 'برميل'],
  ['the same letter again', 'بب', 150, 'بيضة'],
  ['more letters', 'بي', 150, 'بيضة'],
  ['rolling fingers', 'بي', 30, 'بيضة'],
  ['an unknown word', 'ش', 150, 'قطعة'],
])('a drop-down chooses by %s', async (_what, keys, gap, expected) => {
  vi.useFakeTimers();
  const { list, chosen } = createList();
  const typeAhead = new TypeAhead();
  for (const [at, key] of [...keys].entries()) {
    typeAhead.type(press(key, at * gap), list);
    await vi.advanceTimersByTimeAsync(gap);
  }
  await vi.advanceTimersByTimeAsync(100);
  expect(chosen()).toBe(expected);
});

it.each([
  ['Enter', 'برميل'],
  ['ArrowDown', 'برميل'],
  ['Escape', 'قطعة'],
])('%s follows the letter at once', async (key, expected) => {
  vi.useFakeTimers();
  const { list, chosen } = createList();
  const typeAhead = new TypeAhead();
  typeAhead.type(press('ب'), list);
  typeAhead.type(press(key), list);
  if (key === 'Escape') await vi.advanceTimersByTimeAsync(1000);
  expect(chosen()).toBe(expected);
});

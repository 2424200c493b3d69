import { expect, it, vi } from 'vitest';
import { TypeAhead } from './type-ahead.ts';

it.each([
  ['the first letter', 'ب', 150, 'برميل'],
  ['the same letter again', 'بب', 150, 'بيضة'],
  ['more letters', 'بي', 150, 'بيضة'],
  ['rolling fingers', 'بي', 30, 'بيضة'],
  ['an unknown word', 'ش', 150, 'قطعة'],
])('a drop-down chooses by %s', async (_what, keys, gap, chosen) => {
  vi.useFakeTimers();
  const options = ['قطعة', 'برميل', 'بيضة'].map(text => ({ text, disabled: false, selected: false }));
  options[0]!.selected = true;
  const list = {
    options,
    get selectedIndex() {
      return options.findLastIndex(({ selected }) => selected);
    },
    dispatchEvent: () => true,
  } as unknown as HTMLSelectElement;
  const typeAhead = new TypeAhead();
  for (const [at, key] of [...keys].entries()) {
    typeAhead.type({ key, timeStamp: at * gap, preventDefault() {} } as KeyboardEvent, list);
    await vi.advanceTimersByTimeAsync(gap);
  }
  await vi.advanceTimersByTimeAsync(100);
  expect(options[list.selectedIndex]!.text).toBe(chosen);
});

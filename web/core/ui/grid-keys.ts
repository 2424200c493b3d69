/** The fields of a row that the arrow keys go through, in this order. */
export type Cell = 'product' | 'misccost' | 'qty' | 'price';

export interface Place {
  row: number;
  cell: Cell;
}

const ORDER: readonly Cell[] = ['product', 'misccost', 'qty', 'price'];

/**
 * Where an arrow key leads from a cell: past the end of a row to the next one, and up or down to the same cell or the one
 * before it that the row has. Null: out of the cart.
 */
export function placeAfter(
  rows: readonly (readonly Cell[])[],
  from: Place,
  key: string,
  isRtl: boolean,
): Place | null {
  if (key === 'ArrowUp' || key === 'ArrowDown') {
    const row = from.row + (key === 'ArrowDown' ? 1 : -1);
    const cells = rows[row];
    if (!cells) return null;
    const before = cells.filter(cell => ORDER.indexOf(cell) <= ORDER.indexOf(from.cell));
    return { row, cell: before.at(-1) ?? cells[0]! };
  }
  const isForward = isForwardKey(key, isRtl);
  const places = rows.flatMap((cells, row) => cells.map(cell => ({ row, cell })));
  const at = places.findIndex(({ row, cell }) => row === from.row && cell === from.cell);
  return places[at + (isForward ? 1 : -1)] ?? null;
}

export const isForwardKey = (key: string, isRtl: boolean): boolean =>
  key === (isRtl ? 'ArrowLeft' : 'ArrowRight');

const CELL_OF_FIELD: Readonly<Record<string, Cell>> = {
  'custom-select': 'product',
  'search-input': 'product',
  'misc-name': 'product',
  'misc-cost': 'misccost',
  'qty-input': 'qty',
  'sell-price': 'price',
};

export function placeOf(field: Element | null): Place | null {
  const [, name = '', row = ''] = /^(.+)-(\d+)$/.exec(field?.id ?? '') ?? [];
  const cell = CELL_OF_FIELD[name];
  return cell ? { row: Number(row), cell } : null;
}

/** In a text, the caret moves first; in a number the whole field counts. */
export function isAtEdge(field: Element, isForward: boolean): boolean {
  if (!(field instanceof HTMLInputElement) || field.inputMode === 'decimal') return true;
  const { selectionStart, selectionEnd, value } = field;
  return selectionStart === selectionEnd && selectionStart === (isForward ? value.length : 0);
}

export function focusCell({ row, cell }: Place): void {
  const find = (name: string) => document.getElementById(`${name}-${row}`);
  if (cell === 'misccost') return find('misc-cost')?.focus();
  if (cell !== 'product') return find(cell === 'qty' ? 'qty-input' : 'sell-price')?.focus();
  const field = find('misc-name') ?? find('search-input');
  if (field) field.focus();
  else find('custom-select')?.click();
}

/** Closes the product list that the focus is leaving. */
export function closeList(row: number): void {
  const picker = document.getElementById(`custom-select-${row}`);
  if (picker?.getAttribute('aria-expanded') === 'true') picker.click();
}

/** Moves between the fields of the cart; true when the key was for that. */
export function moveInGrid(
  event: KeyboardEvent,
  rows: readonly (readonly Cell[])[],
  isRtl: boolean,
): boolean {
  const { key, target } = event;
  if (!key.startsWith('Arrow') || event.ctrlKey || event.altKey || event.metaKey || event.shiftKey)
    return false;
  if (event.defaultPrevented || !(target instanceof Element)) return false;
  const from = placeOf(target);
  if (!from || !rows[from.row]?.includes(from.cell)) return false;

  const isVertical = key === 'ArrowUp' || key === 'ArrowDown';
  if (!isVertical && !isAtEdge(target, isForwardKey(key, isRtl))) return false;
  event.preventDefault();
  const to = placeAfter(rows, from, key, isRtl);
  if (!to) return true;
  closeList(from.row);
  focusCell(to);
  return true;
}

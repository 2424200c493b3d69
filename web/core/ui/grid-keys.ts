/** The fields of a table with numbered rows, for those who fill it in without a mouse. */
export interface FieldGrid {
  /**
   * The cells of a row in their order, each as the fields that may stand there: their ids without `-` and the row's
   * number. The first that is there counts; a row may lack cells. A button is pressed, for the list that it opens.
   */
  cells: readonly (readonly string[])[];
  /** Cells that Enter passes by. */
  skipped?: readonly string[];
  /** Enter in the last field of a row. */
  finished(row: number): void;
}

interface Place {
  row: number;
  /** From 0, in the order of the grid's cells. */
  cell: number;
}

/**
 * Where an arrow key leads from a cell: past the end of a row to the next one, and up or down to the same cell or the one
 * before it that the row has. Null: out of the grid.
 */
export function placeAfter(
  cellsOf: (row: number) => readonly number[],
  from: Place,
  key: string,
  isRtl: boolean,
): Place | null {
  if (isVertical(key)) {
    const row = from.row + (key === 'ArrowDown' ? 1 : -1);
    const cells = cellsOf(row);
    const cell = cells.findLast(cell => cell <= from.cell) ?? cells[0];
    return cell === undefined ? null : { row, cell };
  }
  const isForward = isForwardKey(key, isRtl);
  const step = isForward ? 1 : -1;
  const cells = cellsOf(from.row);
  const beside = cells[cells.indexOf(from.cell) + step];
  if (beside !== undefined) return { row: from.row, cell: beside };
  const cell = cellsOf(from.row + step).at(isForward ? 0 : -1);
  return cell === undefined ? null : { row: from.row + step, cell };
}

const isVertical = (key: string): boolean => key === 'ArrowUp' || key === 'ArrowDown';

const isForwardKey = (key: string, isRtl: boolean): boolean => key === (isRtl ? 'ArrowLeft' : 'ArrowRight');

/** Goes on to another field when the key is one for that. */
export function moveInGrid(grid: FieldGrid, event: KeyboardEvent, isRtl: boolean): void {
  const { key, target } = event;
  if (key !== 'Enter' && !key.startsWith('Arrow')) return;
  if (event.ctrlKey || event.altKey || event.metaKey || event.shiftKey || event.defaultPrevented) return;
  const from = target instanceof Element && placeOf(grid, target);
  if (!from) return;

  if (key === 'Enter') {
    // A button does what it is there for.
    if (!(target instanceof HTMLInputElement)) return;
    event.preventDefault();
    return goOn(grid, from);
  }
  if (!isVertical(key) && !isAtEdge(target, isForwardKey(key, isRtl))) return;
  event.preventDefault();
  const to = placeAfter(row => cellsOf(grid, row), from, key, isRtl);
  if (!to) return;
  closeList(grid, from);
  enter(fieldAt(grid, to));
}

function goOn(grid: FieldGrid, { row, cell }: Place): void {
  const isNext = (at: number) => at > cell && !grid.cells[at]!.some(name => grid.skipped?.includes(name));
  const next = cellsOf(grid, row).find(isNext);
  if (next === undefined) grid.finished(row);
  else enter(fieldAt(grid, { row, cell: next }));
}

function placeOf({ cells }: FieldGrid, field: Element): Place | null {
  const [, name = '', row = ''] = /^(.+)-(\d+)$/.exec(field.id) ?? [];
  const cell = cells.findIndex(names => names.includes(name));
  return cell < 0 ? null : { row: Number(row), cell };
}

function fieldAt({ cells }: FieldGrid, { row, cell }: Place): HTMLElement | undefined {
  const fields = cells[cell]!.map(name => document.getElementById(`${name}-${row}`));
  return fields.find(field => field?.matches(':enabled')) ?? undefined;
}

const cellsOf = (grid: FieldGrid, row: number): number[] =>
  [...grid.cells.keys()].filter(cell => fieldAt(grid, { row, cell }));

/** In a text, the caret moves first; in a number the whole field counts. */
function isAtEdge(field: Element, isForward: boolean): boolean {
  if (!(field instanceof HTMLInputElement) || field.inputMode === 'decimal' || field.type !== 'text')
    return true;
  const { selectionStart, selectionEnd, value } = field;
  return selectionStart === selectionEnd && selectionStart === (isForward ? value.length : 0);
}

function enter(field: HTMLElement | undefined): void {
  if (field instanceof HTMLButtonElement) field.click();
  else field?.focus();
}

/** Closes the list that the focus is leaving. */
function closeList({ cells }: FieldGrid, { row, cell }: Place): void {
  const buttons = cells[cell]!.map(name => document.getElementById(`${name}-${row}`));
  buttons.find(button => button?.ariaExpanded === 'true')?.click();
}

import { type Language } from '../../../domain/language.ts';
import { counted } from '../../../domain/plurals.ts';
import { type TableShape } from '../../../domain/records/table-order.ts';

/** Lengths are in hall units: pixels on a floor that isn't scaled. */
interface ChairMark {
  /** The chair's centre, from the table top's top left corner. */
  x: number;
  y: number;
  /** Along the table's edge, and away from it. */
  w: number;
  h: number;
  /** Degrees, clockwise. */
  rot: number;
}

interface TableDrawing {
  width: number;
  height: number;
  chairs: ChairMark[];
}

const DEFAULT_SEATS = 4;
const MOST_SEATS = 12;
const CHAIR_DEPTH = 10;
/** From the table's edge to a chair's centre. */
const CHAIR_DISTANCE = 9;
const SIDE = 62;

export function clampSeats(value: unknown): number {
  const seats = typeof value === 'string' && !value.trim() ? NaN : Number(value ?? NaN);
  return Number.isFinite(seats) ? Math.min(MOST_SEATS, Math.max(1, Math.round(seats))) : DEFAULT_SEATS;
}

export const tableDrawing = (seats: number, shape: TableShape): TableDrawing =>
  shape === 'ROUND' ? roundTable(clampSeats(seats)) : squareTable(clampSeats(seats));

const chair = (x: number, y: number, w: number, rot: number): ChairMark => ({
  x: hundredths(x),
  y: hundredths(y),
  w: hundredths(w),
  h: CHAIR_DEPTH,
  rot,
});

const hundredths = (value: number): number => Math.round(value * 100) / 100;

/** Up to four sit on one side each; for more, the table grows longer. */
function squareTable(seats: number): TableDrawing {
  const below = SIDE + CHAIR_DISTANCE;
  if (seats <= 4) {
    const middle = SIDE / 2;
    const chairs = [
      chair(middle, -CHAIR_DISTANCE, 26, 0),
      chair(middle, below, 26, 180),
      chair(below, middle, 26, 90),
      chair(-CHAIR_DISTANCE, middle, 26, 270),
    ];
    return { width: SIDE, height: SIDE, chairs: chairs.slice(0, seats) };
  }
  const ends = seats % 2 ? 1 : 2;
  const along = (seats - ends) / 2;
  const width = Math.max(SIDE, 28 * along + 12);
  const row = (y: number, rot: number) =>
    Array.from({ length: along }, (_, index) => chair((width / along) * (index + 0.5), y, 22, rot));
  return {
    width,
    height: SIDE,
    chairs: [
      ...row(-CHAIR_DISTANCE, 0),
      ...row(below, 180),
      chair(width + CHAIR_DISTANCE, SIDE / 2, 26, 90),
      ...(ends === 2 ? [chair(-CHAIR_DISTANCE, SIDE / 2, 26, 270)] : []),
    ],
  };
}

function roundTable(seats: number): TableDrawing {
  const diameter = seats <= 4 ? 64 : seats <= 6 ? 72 : seats <= 8 ? 80 : 88;
  const centre = diameter / 2;
  const ring = centre + CHAIR_DISTANCE;
  const length = Math.min(24, Math.max(12, (0.62 * 2 * Math.PI * ring) / seats));
  const chairs = Array.from({ length: seats }, (_, index) => {
    const turn = (360 / seats) * index;
    const angle = ((turn - 90) * Math.PI) / 180;
    return chair(centre + ring * Math.cos(angle), centre + ring * Math.sin(angle), length, turn);
  });
  return { width: diameter, height: diameter, chairs };
}

export function chairCountLabel(count: number, language: Language): string {
  const forms = { en: ['chair', 'chairs'], ar: ['كرسي واحد', 'كرسيان', 'كراسي', 'كرسيًا'] };
  return counted(count, forms[language], language);
}

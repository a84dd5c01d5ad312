/** The length of a map's longer side before anybody zooms in. */
const LONGER_SIDE = 600;

export type Size = Readonly<{ width: number; height: number }>;

/** Vertical, then horizontal, from the lower left corner. */
export type Point = [vertical: number, horizontal: number];

/**
 * Shapes are stored in the pixels of their picture, and shown smaller. The scale follows from the picture alone: on
 * every screen a shape lies on the same room.
 */
export const coefficientOf = ({ width, height }: Size): number => LONGER_SIDE / Math.max(width, height);

const scaled = (points: readonly (readonly number[])[], factor: number): Point[] =>
  points.map(([vertical = 0, horizontal = 0]) => [vertical * factor, horizontal * factor]);

export const toShown = (stored: readonly (readonly number[])[], coefficient: number): Point[] =>
  scaled(stored, coefficient);

export const toStored = (shown: readonly (readonly number[])[], coefficient: number): Point[] =>
  scaled(shown, 1 / coefficient);

/** What the picture covers. */
export const boundsOf = (size: Size): [Point, Point] => {
  const coefficient = coefficientOf(size);
  return [
    [0, 0],
    [size.height * coefficient, size.width * coefficient],
  ];
};

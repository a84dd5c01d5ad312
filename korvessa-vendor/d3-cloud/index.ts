import CloudLayout from "d3-cloud";

type Word = Readonly<{ text: string; size: number }>;

export type PlacedWord = Word & Readonly<{ x: number; y: number; rotate: number }>;

type Options = Readonly<{ width: number; height: number; font: string; weight?: number }>;

/**
 * Finds each word a place around the middle, the largest first. A word for which there is no room is left out. The same
 * words always lie the same way.
 */
export function placeWords(
  words: readonly Word[],
  { width, height, font, weight = 600 }: Options,
): PlacedWord[] {
  const layout = new CloudLayout()
    .size([width, height])
    .overflow(false)
    .random(() => 0.5);
  return words
    .toSorted((one, other) => other.size - one.size)
    .flatMap(({ text, size }) => {
      const sprite = layout.getSprite(text, { size, font, weight, padding: 2, rotate: 0 });
      const placed = sprite && layout.place(sprite);
      return placed ? { text, size, x: placed.x, y: placed.y, rotate: placed.rotate } : [];
    });
}

import CloudLayout from "d3-cloud";

type Word = Readonly<{ text: string; size: number }>;

export type PlacedWord = Word & Readonly<{ x: number; y: number; rotate: number }>;

type Options = Readonly<{ width: number; height: number; font: string; weight?: number }>;

/** Smaller words cannot be read. */
const SMALLEST = 11;

/**
 * Finds each word a place around the middle, the largest first. A word for which there is no room becomes smaller, and
 * is left out in the end. The same words always lie the same way.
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
    .flatMap(({ text, size: wanted }) => {
      for (let size = wanted; size >= SMALLEST; size = Math.floor(size * 0.8)) {
        // Large words need more air around them than small ones.
        const padding = 2 + Math.ceil(size / 10);
        const sprite = layout.getSprite(text, { size, font, weight, padding, rotate: 0 });
        const placed = sprite && layout.place(sprite);
        if (placed) return { text, size, x: placed.x, y: placed.y, rotate: placed.rotate };
      }
      return [];
    });
}

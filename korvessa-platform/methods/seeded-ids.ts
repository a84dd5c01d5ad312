import { ID_ALPHABET, ID_LENGTH } from "korvessa-platform/random";

/** The seed of a call that may be repeated: each repeat, and the page that shows it meanwhile, draws the same ids. */
export const seedOfCall = (method: string, key: string): string => `${method}/${key}`;

/** Ids that follow from a seed: both sides of a call draw the same ones for the documents of a collection. */
export class SeededIds {
  readonly #sequences = new Map<string, () => number>();

  constructor(readonly seed: string) {}

  /** Whether an id was drawn, so that the other side must know the seed. */
  get isUsed(): boolean {
    return this.#sequences.size > 0;
  }

  next(collection: string): string {
    let draw = this.#sequences.get(collection);
    if (!draw) {
      draw = numbersFrom(`${this.seed}/${collection}`);
      this.#sequences.set(collection, draw);
    }
    let id = "";
    while (id.length < ID_LENGTH) id += ID_ALPHABET[draw() % ID_ALPHABET.length];
    return id;
  }
}

/** A fixed sequence of 32-bit numbers for a text: a mixing hash fills the 128 bits of a small fast generator. */
function numbersFrom(text: string): () => number {
  let [a, b, c, d] = [0x9e3779b9, 0x243f6a88, 0xb7e15162, 0xdeadbeef];
  for (let i = 0; i < text.length; i++) {
    const code = text.charCodeAt(i);
    a = b ^ Math.imul(a ^ code, 597399067);
    b = c ^ Math.imul(b ^ code, 2869860233);
    c = d ^ Math.imul(c ^ code, 951274213);
    d = a ^ Math.imul(d ^ code, 2716044179);
  }
  const draw = (): number => {
    const sum = (a + b + d) | 0;
    d = (d + 1) | 0;
    a = b ^ (b >>> 9);
    b = (c + (c << 3)) | 0;
    c = ((c << 21) | (c >>> 11)) + sum;
    return sum >>> 0;
  };
  for (let i = 0; i < 15; i++) draw();
  return draw;
}

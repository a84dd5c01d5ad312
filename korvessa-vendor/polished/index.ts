import * as polished from "polished";

export * from "polished";

type Colour = string | null | undefined;
type Amount = number | string;

/** Words that stand in a colour's place and name none: behind them, something else is seen. */
const WORDS: readonly Colour[] = ["transparent", "inherit", "initial", "unset"];

function readable(colour: Colour): string {
  if (colour) return colour;
  throw new Error("A colour is missing");
}

/** A colour function that leaves an absent colour, and a word in its place, as they are. */
const passing =
  (change: (amount: Amount, colour: string) => string) =>
  <Given extends Colour>(amount: Amount, colour: Given): Given | string =>
    colour == null || WORDS.includes(colour) ? colour : change(amount, colour);

/** The same that fails on an absent colour. */
const strict =
  (change: (amount: Amount, colour: string) => string) =>
  (amount: Amount, colour: Colour): string => {
    const given = readable(colour);
    return WORDS.includes(given) ? given : change(amount, given);
  };

export const darken = passing(polished.darken);
export const lighten = passing(polished.lighten);
export const transparentize = passing(polished.transparentize);

export const opacify = strict(polished.opacify);
export const saturate = strict(polished.saturate);

/** The colour with this opacity in place of its own. */
export const rgba = (colour: Colour, alpha: number): string =>
  strict((amount, given) => polished.rgba(given, Number(amount)))(alpha, colour);

export type Channels = Readonly<{ red: number; green: number; blue: number; alpha?: number }>;

export const parseToRgb = (colour: Colour): Channels =>
  WORDS.includes(readable(colour))
    ? { red: 0, green: 0, blue: 0, alpha: 0 }
    : polished.parseToRgb(readable(colour));

export const getLuminance = (colour: Colour): number =>
  WORDS.includes(readable(colour)) ? 0 : polished.getLuminance(readable(colour));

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

type Change = (amount: Amount, colour: string) => string;

/** A page has few colours, and each of its widgets asks for the same shades of them. */
function remembered<Given extends readonly (Amount | string)[], Result>(
  compute: (...given: Given) => Result,
): (...given: Given) => Result {
  const results = new Map<string, Result>();
  return (...given) => {
    const key = given.join();
    let result = results.get(key);
    if (result === undefined) {
      if (results.size >= 500) results.clear();
      result = compute(...given);
      results.set(key, result);
    }
    return result;
  };
}

/** A colour function that leaves an absent colour, and a word in its place, as they are. */
function passing(change: Change) {
  const known = remembered(change);
  return <Given extends Colour>(amount: Amount, colour: Given): Given | string =>
    colour == null || WORDS.includes(colour) ? colour : known(amount, colour);
}

/** The same that fails on an absent colour. */
function strict(change: Change) {
  const known = remembered(change);
  return (amount: Amount, colour: Colour): string => {
    const given = readable(colour);
    return WORDS.includes(given) ? given : known(amount, given);
  };
}

export const darken = passing(polished.darken);
export const lighten = passing(polished.lighten);
export const transparentize = passing(polished.transparentize);

export const opacify = strict(polished.opacify);
export const saturate = strict(polished.saturate);

const withAlpha = strict((alpha, colour) => polished.rgba(colour, Number(alpha)));

/** The colour with this opacity in place of its own. */
export const rgba = (colour: Colour, alpha: number): string => withAlpha(alpha, colour);

export type Channels = Readonly<{ red: number; green: number; blue: number; alpha?: number }>;

const NO_COLOUR: Channels = { red: 0, green: 0, blue: 0, alpha: 0 };
const channels = remembered((colour: string): Channels => polished.parseToRgb(colour));
const luminance = remembered((colour: string) => polished.getLuminance(colour));

export const parseToRgb = (colour: Colour): Channels =>
  WORDS.includes(readable(colour)) ? NO_COLOUR : channels(readable(colour));

export const getLuminance = (colour: Colour): number =>
  WORDS.includes(readable(colour)) ? 0 : luminance(readable(colour));

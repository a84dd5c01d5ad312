import * as polished from "polished";

export * from "polished";

type Colour = string | null | undefined;
type Amount = number | string;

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

export type Channels = Readonly<{ red: number; green: number; blue: number; alpha?: number }>;

/** Words such as "inherit" name no colour, and browsers know forms that the library cannot read. */
const channels = remembered((colour: string): Channels | null => {
  try {
    return polished.parseToRgb(colour);
  } catch {
    return null;
  }
});

const isColour = (colour: string): boolean => channels(colour) !== null;

/** A colour function that leaves an absent colour, and what is none, as they are. */
function passing(change: Change) {
  const known = remembered(change);
  return <Given extends Colour>(amount: Amount, colour: Given): Given | string =>
    colour == null || !isColour(colour) ? colour : known(amount, colour);
}

/** The same that fails on an absent colour. */
function strict(change: Change) {
  const known = remembered(change);
  return (amount: Amount, colour: Colour): string => {
    const given = readable(colour);
    return isColour(given) ? known(amount, given) : given;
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

/** Behind what is no colour, something else is seen. */
const NO_COLOUR: Channels = { red: 0, green: 0, blue: 0, alpha: 0 };
const luminance = remembered((colour: string) => polished.getLuminance(colour));

export const parseToRgb = (colour: Colour): Channels => channels(readable(colour)) ?? NO_COLOUR;

export const getLuminance = (colour: Colour): number =>
  isColour(readable(colour)) ? luminance(readable(colour)) : 0;

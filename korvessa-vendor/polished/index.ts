import * as polished from "polished";

export * from "polished";

/** A colour function that leaves an absent colour and "transparent" as they are. */
const passing =
  (change: (amount: number | string, colour: string) => string) =>
  <Colour extends string | null | undefined>(amount: number | string, colour: Colour): Colour | string =>
    colour == null || colour === "transparent" ? colour : change(amount, colour);

export const darken = passing(polished.darken);
export const lighten = passing(polished.lighten);
export const transparentize = passing(polished.transparentize);

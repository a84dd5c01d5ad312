import type Community from "korvessa-collections/models/communities/community";

/** In characters: what is looked at of a program's guesses stays far below the number of such codes. */
const SHORTEST_SAFE = 10;

/** Says of an event's access code that anybody can find it out, however slowly guesses are looked at. */
export function warnOfShortCode({ signUpAccessCode = "" }: Community): void {
  const { length } = signUpAccessCode.trim();
  if (length > 0 && length < SHORTEST_SAFE)
    console.log(
      `Its access code can be found out by trying, and whoever has it can join: make it ${SHORTEST_SAFE} characters or longer.`,
    );
}

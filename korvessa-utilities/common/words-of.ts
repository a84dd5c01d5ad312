import { textOf } from "korvessa-utilities/common/operation";

/** What an error says to people: its reason. A few methods have a whole sentence as their code. */
export const wordsOf = (error: unknown): string =>
  textOf(error, "reason") || textOf(error, "error") || textOf(error, "message") || String(error);

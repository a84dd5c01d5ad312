import { textOf } from "korvessa-utilities/common/operation";

/** Why a call has failed, in words for the member. Errors of the connection have no reason that would help them. */
export function whyFailed(error: unknown, otherwise = "This could not be done, please try again."): string {
  const code = textOf(error, "error");
  // A few methods have a whole sentence as their code.
  return textOf(error, "reason") || (code?.includes(" ") ? code : otherwise);
}

import { textOf } from "korvessa-utilities/common/operation";

/** Why a call has failed, in words for the member. Errors of the connection have no reason that would help them. */
export const whyFailed = (error: unknown, otherwise = "This could not be done, please try again."): string =>
  textOf(error, "reason") || otherwise;

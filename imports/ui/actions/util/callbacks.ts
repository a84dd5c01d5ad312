import { memberOf, textOf } from "korvessa-utilities/common/operation";

/** What a form wants to hear of its action, beside the promise. */
export type Callbacks = Readonly<{
  onSuccess?: (() => void) | undefined;
  onError?: ((error?: unknown) => void) | undefined;
}>;

/** What went wrong, for the user. */
export const reasonOf = (error: unknown): string | undefined => textOf(error, "reason");

/** The code of an error; that of the data layer may be a number. */
export const codeOf = (error: unknown): string | undefined => {
  const code = memberOf(error, "error");
  return typeof code === "string" || typeof code === "number" ? String(code) : undefined;
};

import { MethodError } from "korvessa-platform/errors";
import { _console } from "korvessa-utilities/common/console";
import { memberOf } from "korvessa-utilities/common/operation";
import { UNEXPECTED_ERROR_MESSAGE } from "korvessa-utilities/constants/flashes";
import { FORM_ERROR } from "korvessa-vendor/react-final-form";

export type FormErrors = Readonly<Record<string, unknown>>;

const isErrors = (error: unknown): error is FormErrors =>
  typeof error === "object" && error !== null && !(error instanceof Error);

/** Validators say under `_error` what concerns the form as a whole. */
export const toErrors = ({ _error, ...fields }: FormErrors): FormErrors =>
  _error ? { ...fields, [FORM_ERROR]: _error } : fields;

/** What a form says after it could not be sent: at its fields, or for the whole form. */
export function toSubmitErrors(error: unknown): FormErrors {
  const text = typeof error === "string" ? error : error instanceof MethodError ? error.reason : undefined;
  if (text) return { [FORM_ERROR]: text };
  const errors = memberOf(error, "errors") ?? error;
  if (isErrors(errors) && Object.keys(errors).length > 0) return toErrors(errors);
  _console.error(error);
  return { [FORM_ERROR]: UNEXPECTED_ERROR_MESSAGE };
}

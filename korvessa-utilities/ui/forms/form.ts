import type { FieldError } from "korvessa-platform/errors";
import { errorText } from "korvessa-platform/schema/error-texts";
import { once } from "korvessa-vendor/lodash";
import { getIn, setIn } from "korvessa-vendor/react-final-form";

/** What a form needs of a schema. */
type Validating = {
  clean(values: object): object;
  errors(values: object): readonly FieldError[];
};

type FormErrors = Record<string, unknown>;

/**
 * A form's validate function: the text of what is wrong, for each field, in the shape of the values. The
 * values are cleaned first, as they will be when they are saved; `cleans` false takes them as they stand.
 */
export const buildSchemaValidator =
  (schema: Validating, cleans = true) =>
  (values: object): FormErrors => {
    let errors: object = {};
    // A list or an object that is wrong itself has no room for errors of its members.
    const found = [...schema.errors(cleans ? schema.clean(values) : values)];
    for (const error of found.sort((a, b) => a.name.length - b.name.length)) {
      const isTaken = error.name
        .split(".")
        .some((_, index, names) => typeof getIn(errors, names.slice(0, index + 1).join(".")) === "string");
      if (!isTaken) errors = setIn(errors, error.name, errorText(error)) ?? errors;
    }
    return { ...errors };
  };

/** A failure as a form reports it: `_error` is the text for the whole form. */
type SubmitError = { _error: string; cause: unknown };

function messageOf(error: unknown): string {
  if (typeof error === "string") return error;
  if (typeof error !== "object" || error === null) return "";
  const { reason, message, _error }: { reason?: unknown; message?: unknown; _error?: unknown } = error;
  return [_error, reason, message].find((text) => typeof text === "string") ?? "";
}

type Callbacks = { onSuccess?: (result?: unknown) => void; onError?: (error: SubmitError) => void };
type ActionCallbacks = { onSuccess: (result?: unknown) => void; onError: (error?: unknown) => void };

/**
 * A form's submit handler: it dispatches the store action made from the values and tells how it ended. Some
 * actions call the callbacks, some only settle their promise; either way each callback is called once.
 */
export const buildSubmit =
  <Values, Action, Result>(
    action: (values: Values, callbacks: ActionCallbacks) => Action,
    { onSuccess, onError }: Callbacks = {},
  ) =>
  (values: Values, dispatch: (action: Action) => Promise<Result>): Promise<Result> => {
    const succeed = once((result?: unknown) => onSuccess?.(result));
    const fail = once((error?: unknown) => onError?.({ _error: messageOf(error), cause: error }));
    const outcome = dispatch(action(values, { onSuccess: succeed, onError: fail }));
    outcome.then(succeed, fail);
    return outcome;
  };

const isEmpty = (value: unknown): boolean =>
  value == null ||
  (typeof value === "string" && value.trim() === "") ||
  (Array.isArray(value) && value.length === 0);

/** The validate function of a single field that must not stay empty. */
export const requiredFieldValidation = (value: unknown): string | undefined =>
  isEmpty(value) ? "Required" : undefined;

type Values = Record<string, unknown>;

/** Store actions that reach a form by its name, wherever on the page it lives. */
export const actions = {
  /** Gives the form new initial values; with `keepDirty` the fields that somebody has changed stay. */
  initialize: (form: string, values: Values, keepDirty = false) => ({
    type: "@@redux-form/INITIALIZE" as const,
    meta: { form, keepDirty },
    payload: values,
  }),
  change: (form: string, field: string, value: unknown) => ({
    type: "@@redux-form/CHANGE" as const,
    meta: { form, field },
    payload: value,
  }),
  /** A change that the program makes, not the person. */
  autofill: (form: string, field: string, value: unknown) => ({
    type: "@@redux-form/AUTOFILL" as const,
    meta: { form, field },
    payload: value,
  }),
  reset: (form: string) => ({ type: "@@redux-form/RESET" as const, meta: { form } }),
  submit: (form: string) => ({ type: "@@redux-form/SUBMIT" as const, meta: { form } }),
  /** Tells the store what a form's state has become; nothing when the form has left the page. */
  report: (form: string, flags: FormFlags | undefined) => ({
    type: "@@redux-form/REPORT" as const,
    meta: { form },
    payload: flags,
  }),
};

/** What the store knows of a form; its values stay with the form. */
export type FormFlags = { dirty: boolean; submitting: boolean; submitFailed: boolean };

export type NamedFormAction = ReturnType<(typeof actions)[keyof typeof actions]>;

const TYPES: ReadonlySet<string> = new Set(
  [
    actions.initialize("", {}),
    actions.change("", "", ""),
    actions.autofill("", "", ""),
    actions.reset(""),
    actions.submit(""),
    actions.report("", undefined),
  ].map(({ type }) => type),
);

export const isNamedFormAction = (action: unknown): action is NamedFormAction =>
  typeof action === "object" &&
  action !== null &&
  "type" in action &&
  typeof action.type === "string" &&
  TYPES.has(action.type);

import type { FormApi } from "final-form";
import type { Middleware } from "korvessa-vendor/redux";
import { actions, isNamedFormAction } from "./actions";
import type { FormFlags, NamedFormAction } from "./actions";
import { initialize } from "./changes";

type Report = (name: string, flags: FormFlags | undefined) => void;

const forms = new Map<string, FormApi>();
const reports = new Set<Report>();

const tell: Report = (name, flags) => reports.forEach((report) => report(name, flags));

export const namedForm = (name: string): FormApi | undefined => forms.get(name);

/** Lets a form be reached by its name until the returned function is called. */
export function nameForm(name: string, form: FormApi): () => void {
  forms.set(name, form);
  const unsubscribe = form.subscribe(
    ({ dirty = false, submitting = false, submitFailed = false }) =>
      tell(name, { dirty, submitting, submitFailed }),
    { dirty: true, submitting: true, submitFailed: true },
  );
  return () => {
    unsubscribe();
    // Another form may have taken the name before this one left the page.
    if (forms.get(name) !== form) return;
    forms.delete(name);
    tell(name, undefined);
  };
}

function apply(form: FormApi, action: NamedFormAction): unknown {
  switch (action.type) {
    case "@@redux-form/INITIALIZE":
      return initialize(form, action.payload, action.meta.keepDirty);
    case "@@redux-form/CHANGE":
    case "@@redux-form/AUTOFILL":
      return form.change(action.meta.field, action.payload);
    case "@@redux-form/RESET":
      return form.reset();
    case "@@redux-form/SUBMIT":
      return form.submit();
    case "@@redux-form/REPORT":
      return undefined;
  }
}

/** Carries store actions to the form that they name, and the forms' state to the store. */
export const formMiddleware: Middleware = ({ dispatch }) => {
  reports.add((name, flags) => dispatch(actions.report(name, flags)));
  return (next) => (action) => {
    const result = next(action);
    const form = isNamedFormAction(action) && forms.get(action.meta.form);
    return (form && apply(form, action)) || result;
  };
};

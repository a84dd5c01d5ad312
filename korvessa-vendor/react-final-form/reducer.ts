import { omit } from "korvessa-vendor/lodash";
import { isNamedFormAction } from "./actions";
import type { FormFlags } from "./actions";

export type FormsState = Readonly<Record<string, FormFlags>>;

/** The store's slice of forms: for each named form on the page whether it is changed, being sent, refused. */
export function reducer(state: FormsState = {}, action: unknown): FormsState {
  if (!isNamedFormAction(action) || action.type !== "@@redux-form/REPORT") return state;
  const { form } = action.meta;
  return action.payload ? { ...state, [form]: action.payload } : omit(state, form);
}

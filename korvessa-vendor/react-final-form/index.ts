export { ARRAY_ERROR, FORM_ERROR, createForm, getIn, setIn } from "final-form";
export type {
  AnyObject,
  FieldState,
  FormApi,
  FormState,
  MutableState,
  SubmissionErrors,
  ValidationErrors,
} from "final-form";
export { default as arrayMutators } from "final-form-arrays";
export { Field, Form, FormSpy, useField, useForm, useFormState } from "react-final-form";
export type { FieldProps, FieldRenderProps, FormProps, FormRenderProps } from "react-final-form";
export { FieldArray, useFieldArray } from "react-final-form-arrays";
export { changesIn, initialize, isSame } from "./changes";
export { keepField } from "./keep-field";
export { formMiddleware, nameForm, namedForm } from "./named-forms";

/** An action that concerns one form, which its `meta` names. */
export type FormAction = { type: string; meta: { form: string } };

const about =
  (type: string) =>
  (form: string): FormAction => ({ type, meta: { form } });

/**
 * These four types are not in the `TYPES` set of `actions.ts`, so `isNamedFormAction` turns them
 * down: `formMiddleware` passes them on without touching a form, and the forms' reducer keeps its
 * state.
 */
export const unsetDirtyState = about("@@redux-form/UNSET-DIRTY-STATE");
export const disableDirtyStateWarn = about("@@redux-form/DISABLE-DIRTY-STATE-WARN");
export const enableInformDirtyState = about("@@redux-form/ENABLE-INFORM-DIRTY-STATE-PRESERVED");
export const informDirtyStatePreserved = about("@@redux-form/INFORM-DIRTY-STATE-UNMOUNT");

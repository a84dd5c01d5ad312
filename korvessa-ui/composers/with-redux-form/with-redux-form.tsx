import { errorText } from "korvessa-ui/components/forms/error-text";
import { TouchOnChange } from "korvessa-ui/components/forms/field";
import { toErrors, toSubmitErrors } from "korvessa-ui/composers/with-redux-form/submit-errors";
import type { FormErrors } from "korvessa-ui/composers/with-redux-form/submit-errors";
import { whenComplete } from "korvessa-ui/composers/with-redux-form/on-its-way";
import { NextPageContext } from "korvessa-ui/contexts/next-page";
import { useUnsavedWarning } from "korvessa-ui/hooks/use-unsaved-warning";
import type { AppDispatch } from "korvessa-ui/store-state";
import type { Composer } from "korvessa-ui/util/compose/composer";
import scrollToError, { scrollToPart } from "korvessa-utilities/common/scroll-to-error";
import { getDisplayName } from "korvessa-vendor/composers";
import { get, isEmpty, isEqual, set, uniq } from "korvessa-vendor/lodash";
import { useCallback, useContext, useEffect, useMemo, useRef, useState } from "korvessa-vendor/react";
import type { ComponentType, RefObject, SyntheticEvent } from "korvessa-vendor/react";
import {
  arrayMutators,
  changesIn,
  FORM_ERROR,
  Form,
  initialize,
  isSame,
  nameForm,
  useForm,
  useFormState,
} from "korvessa-vendor/react-final-form";
import type { FormApi, MutableState } from "korvessa-vendor/react-final-form";
import { useDispatch } from "korvessa-vendor/react-redux";

type AnyValues = Record<string, unknown>;

/** Sends the values. What its promise fails with, the form shows. */
type Send<Values> = (values: Values, dispatch: AppDispatch) => unknown;

/** What a form gets to know and do. */
export type FormProps<Values extends object = AnyValues> = Readonly<{
  /** The name by which the store reaches the form. */
  form: string;
  handleSubmit: (send: Send<Values>) => (event?: SyntheticEvent<HTMLElement>) => void;
  /** Gives the fields other initial values; with `keepDirty` those that somebody has changed stay. */
  initialize: (values: Partial<Values>, keepDirty?: boolean) => void;
  change: (field: string, value: unknown) => void;
  /** A change that the program makes. */
  autofill: (field: string, value: unknown) => void;
  reset: () => void;
  dirty: boolean;
  pristine: boolean;
  submitting: boolean;
  submitFailed: boolean;
  submitSucceeded: boolean;
  /** What is wrong with the form as a whole. */
  error: string | undefined;
  /** What is wrong with its fields, since it was last refused. */
  errors: readonly string[];
  dispatch: AppDispatch;
}>;

type Options = Readonly<{
  /** Where one view has many forms, the property of the same name tells them apart. */
  form: string;
  /** Answers what is wrong with the values, in their shape. `buildSchemaValidator` makes it from a schema. */
  validate?: ((values: object) => FormErrors) | undefined;
  /** Asks the server before the form is sent. It fails with the errors. */
  asyncValidate?: ((values: object, dispatch: AppDispatch, props: object) => Promise<unknown>) | undefined;
  /** Shows what is wrong with a field as soon as it is changed, not only when it is left. */
  touchOnChange?: boolean;
  disableWarnUnsavedForm?: boolean;
  /**
   * For forms of what several people look after: what to say of a field in which another one has stored a value since
   * somebody has changed it. The form is not sent before they have read that.
   */
  sayOvertaken?: ((theirs: unknown, field: string) => string | undefined) | undefined;
}>;

/** The controls that are wrong, groups by what is in them. */
const WRONG =
  '[aria-invalid="true"]:is(input, select, textarea, button, [contenteditable]), [aria-invalid="true"] input';

/** After a save, the library still calls a form saved whose next values its own checks have refused. */
const isSaved = (form: FormApi): boolean => {
  const { submitSucceeded = false, submitFailed = false, dirtySinceLastSubmit = false } = form.getState();
  return submitSucceeded && !submitFailed && !dirtySinceLastSubmit;
};

const textsOf = (errors: object): string =>
  uniq(Object.values(errors).map(errorText).filter(Boolean)).join("\n");

/** What is there to be read as a whole: each change of the form is looked at, few of them draw it again. */
function useOutline(form: FormApi) {
  const [dirty, setDirty] = useState(false);
  const [texts, setTexts] = useState("");
  useEffect(
    () =>
      form.subscribe(
        ({ submitFailed, errors, submitErrors }) => {
          setDirty(changesIn(form).length > 0);
          const { [FORM_ERROR]: _, ...wrong } = { ...errors, ...submitErrors };
          setTexts(submitFailed ? textsOf(wrong) : "");
        },
        { values: true, initialValues: true, submitFailed: true, errors: true, submitErrors: true },
      ),
    [form],
  );
  return { dirty, pristine: !dirty, errors: useMemo(() => (texts ? texts.split("\n") : []), [texts]) };
}

/** How the view sends the form. The store may ask for it before anybody has clicked. */
type Sender = { current?: Send<AnyValues> };

/** What others have stored in fields that somebody was changing, by field, and since when that is said there. */
type Overtaken = Map<string, Readonly<{ theirs: unknown; saidAt?: number }>>;

/** Who sends a form again so soon, as by a double click, has not read why it was refused. In milliseconds. */
const READING_TIME = 1000;

/** The initial values of a form: the last ones, and those with which it was last sent. And what it has sent then. */
type FormRefs = Readonly<{
  givenRef: RefObject<object | undefined>;
  sentRef: RefObject<object | undefined>;
  ownRef: RefObject<object | undefined>;
  overtaken: Overtaken;
}>;

/** Compares what is stored now with what the writer knows: the values before, and their own. */
function noteOvertaken(
  form: FormApi,
  now: object | undefined,
  known: readonly (object | undefined)[],
  overtaken: Overtaken,
): void {
  for (const [field] of changesIn(form)) {
    const theirs = get(now, field);
    if (!known.some((values) => isSame(get(values, field), theirs))) overtaken.set(field, { theirs });
  }
}

/** What is to be said of them, until it was read. Whoever has the same by now has lost nothing. */
function overtakenErrors(
  overtaken: Overtaken,
  values: object,
  say: Options["sayOvertaken"],
): FormErrors | undefined {
  const errors = {};
  const now = Date.now();
  for (const [field, { theirs, saidAt = now }] of overtaken) {
    const isRead = now - saidAt > READING_TIME;
    const text = isRead || isSame(get(values, field), theirs) ? undefined : say?.(theirs, field);
    if (text) {
      set(errors, field, text);
      overtaken.set(field, { theirs, saidAt });
    } else overtaken.delete(field);
  }
  return isEmpty(errors) ? undefined : errors;
}

/** Leads to what is wrong when the form is refused. Answers how to say so, with the form's element. */
function useRefusal(form: FormApi): (page: HTMLElement | null | undefined) => void {
  const [refused, setRefused] = useState<Readonly<{ page: HTMLElement | null | undefined }>>();
  useEffect(() => {
    if (!refused) return;
    // With room above it: the focus alone could leave the field at the edge, its label out of sight.
    const { errors, submitErrors } = form.getState();
    scrollToError({ ...errors, ...submitErrors });
    const control = refused.page?.querySelector<HTMLElement>(WRONG);
    const alert = refused.page?.querySelector<HTMLElement>(".form-alert");
    control?.focus();
    // It stands below its field, which may be longer than the screen.
    const words = control ? control.closest(".field")?.querySelector<HTMLElement>(".input-message") : alert;
    if (words) scrollToPart(words);
  }, [refused, form]);
  return useCallback((page) => setRefused({ page }), []);
}

function useFormProps(name: string, sender: Sender, warns: boolean): FormProps {
  const form = useForm();
  const dispatch = useDispatch<AppDispatch>();
  const {
    submitting = false,
    submitFailed = false,
    submitSucceeded = false,
    error,
    submitError,
  } = useFormState({
    subscription: {
      submitting: true,
      submitFailed: true,
      submitSucceeded: true,
      error: true,
      submitError: true,
      dirtySinceLastSubmit: true,
    },
  });
  const isPageLoading = useContext(NextPageContext);
  const outline = useOutline(form);
  useEffect(() => nameForm(name, form), [name, form]);
  // Whoever sends the form and goes elsewhere with the answer is not asked.
  useUnsavedWarning(
    warns && outline.dirty && !isSaved(form),
    () => form.getState().submitting || isSaved(form),
  );
  const refuse = useRefusal(form);
  const actions = useMemo(
    () => ({
      handleSubmit: (send: Send<AnyValues>) => {
        sender.current = send;
        return (event?: SyntheticEvent<HTMLElement>): void => {
          event?.preventDefault();
          event?.stopPropagation();
          const page = event?.currentTarget.closest("form");
          form.mutators["forgetRefusal"]?.();
          whenComplete(page, () => {
            void Promise.resolve(form.submit()).then(() => {
              if (form.getState().submitFailed) refuse(page);
            });
          });
        };
      },
      initialize: (values: AnyValues, keepDirty?: boolean) => initialize(form, values, keepDirty),
      change: (field: string, value: unknown) => form.change(field, value),
      autofill: (field: string, value: unknown) => form.change(field, value),
      reset: () => form.reset(),
    }),
    [form, sender, refuse],
  );
  return {
    ...outline,
    ...actions,
    form: name,
    dispatch,
    // On a slow connection the form is still there after it was sent: nobody is to send it twice.
    submitting: submitting || (submitSucceeded && isPageLoading),
    submitFailed,
    submitSucceeded: submitSucceeded && !submitFailed,
    error: errorText(submitError ?? error) || undefined,
  };
}

type Given<Values> = Readonly<{
  form?: string | undefined;
  /** When they change, the fields that nobody has touched follow. */
  initialValues?: Partial<Values> | undefined;
}>;

/** What a form can do with lists of fields, and with what the server has said of the values that were sent last. */
const MUTATORS = {
  ...arrayMutators,
  // The library does so too, but not when its own checks refuse the next values.
  forgetRefusal: (_: unknown, { formState }: MutableState<object>): void => {
    delete formState.submitError;
  },
};

/** Puts a view into a form, which the store knows by its name. The view draws its fields with `Field`. */
export function withReduxForm<Values extends object = AnyValues>(
  options: Options,
): Composer<FormProps<Values>, Given<Values>>;
export function withReduxForm(options: Options) {
  const { validate, asyncValidate, sayOvertaken } = options;
  const { touchOnChange = false, disableWarnUnsavedForm = false } = options;
  const check = validate && ((values: object) => toErrors(validate(values)));

  return (View: ComponentType<object>): ComponentType<Given<AnyValues>> => {
    const Filled = ({
      form: name = options.form,
      initialValues,
      sender,
      refs,
      ...props
    }: Given<AnyValues> & Readonly<{ sender: Sender; refs: FormRefs }>) => {
      const { givenRef, sentRef, ownRef, overtaken } = refs;
      const form = useForm();
      const formProps = useFormProps(name, sender, !disableWarnUnsavedForm);
      useEffect(() => {
        // What was saved is shown as it was stored: without spaces around it, for example.
        const isStored = isSaved(form) && !isEqual(sentRef.current, initialValues);
        if (!isStored && isEqual(givenRef.current, initialValues)) return;
        // The first values after the form was sent are its own. What a colleague saves elsewhere in it may arrive before.
        if (sentRef.current !== givenRef.current)
          noteOvertaken(form, initialValues, [givenRef.current, ownRef.current], overtaken);
        givenRef.current = initialValues;
        formProps.initialize(initialValues ?? {}, !isStored);
      });
      return <View {...props} {...formProps} />;
    };
    const WithForm = (props: Given<AnyValues>) => {
      const dispatch = useDispatch<AppDispatch>();
      const [first] = useState(props.initialValues);
      const [sender] = useState<Sender>({});
      const givenRef = useRef<object | undefined>(first);
      const sentRef = useRef<object | undefined>(undefined);
      const ownRef = useRef<object | undefined>(undefined);
      const [overtaken] = useState<Overtaken>(() => new Map());
      const submit = async (given: object, form: FormApi) => {
        const values: AnyValues = { ...given };
        const errors = overtakenErrors(overtaken, values, sayOvertaken);
        if (errors) return errors;
        const before = givenRef.current;
        sentRef.current = before;
        ownRef.current = values;
        try {
          await asyncValidate?.(values, dispatch, props);
          if (!sender.current)
            throw new Error(`The form "${props.form ?? options.form}" has no way to be sent`);
          await sender.current(values, dispatch);
          return undefined;
        } catch (error) {
          sentRef.current = undefined;
          // What has come meanwhile was not from here.
          noteOvertaken(form, givenRef.current, [before, values], overtaken);
          return toSubmitErrors(error);
        }
      };
      return (
        <TouchOnChange value={touchOnChange}>
          <Form
            onSubmit={submit}
            initialValues={first}
            validate={check}
            mutators={MUTATORS}
            subscription={{}}
          >
            {() => <Filled {...props} sender={sender} refs={{ givenRef, sentRef, ownRef, overtaken }} />}
          </Form>
        </TouchOnChange>
      );
    };
    WithForm.displayName = `withReduxForm(${getDisplayName(View)})`;
    return WithForm;
  };
}

import { createContext, useContext, useEffect } from "korvessa-vendor/react";
import type { ComponentType, ReactNode } from "korvessa-vendor/react";
import { getIn, isSame, keepField, useField, useForm } from "korvessa-vendor/react-final-form";

/** The value of a field and the ways to change it. The handlers take values; those of the component kit give events. */
export type FormInput = Readonly<{
  name: string;
  /** An empty text where the form has nothing. */
  value: unknown;
  onChange: (value: unknown) => void;
  onBlur: (value?: unknown) => void;
  onFocus: () => void;
}>;

/** How a field stands in its form. */
export type FormMeta = Readonly<{
  touched?: boolean | undefined;
  dirty?: boolean | undefined;
  valid?: boolean | undefined;
  invalid?: boolean | undefined;
  error?: unknown;
  initial?: unknown;
}>;

type Bundles = Readonly<{ input?: FormInput; meta?: FormMeta }>;

type Validate = (value: unknown, all: object) => unknown;

/** The component's own properties, and which field of the form it shows. */
export type FieldProps<Props> = Omit<Props, keyof Bundles> &
  Readonly<{ name: string; component: ComponentType<Props>; validate?: Validate | undefined }>;

/** Whether fields tell their errors from the first change on, not only when they have been left. */
export const TouchOnChange = createContext(false);

const toValue = (value: unknown): unknown => (value === "" ? null : value);

const isEvent = (given: unknown): boolean =>
  typeof given === "object" && given !== null && "target" in given && "type" in given;

/** A field of the form around it, drawn by a component of the form kit. */
export function Field<Props extends Bundles>(props: FieldProps<Props>): ReactNode;
export function Field({ name, component: View, validate, ...rest }: FieldProps<Bundles>): ReactNode {
  const touchOnChange = useContext(TouchOnChange);
  const form = useForm();
  useEffect(() => keepField(form, name), [form, name]);
  const { input, meta } = useField<unknown>(name, { validate, isEqual: isSame, parse: toValue });
  // The library shows a new row of a list with the initial value of one that was there before.
  const value: unknown = getIn(form.getState().values, name) ?? "";
  // What the server has refused is no longer wrong once it is changed.
  const error: unknown = meta.error ?? (meta.dirtySinceLastSubmit ? undefined : meta.submitError);
  const leave = (last?: unknown): void => {
    if (last !== undefined && !isEvent(last) && !isSame(last, value)) input.onChange(last);
    input.onBlur();
  };
  return (
    <View
      {...rest}
      input={{
        name,
        value,
        onChange: input.onChange,
        onBlur: leave,
        onFocus: () => input.onFocus(),
      }}
      meta={{
        ...meta,
        touched: meta.touched || (touchOnChange && meta.modified),
        error,
        valid: !error,
        invalid: Boolean(error),
      }}
    />
  );
}

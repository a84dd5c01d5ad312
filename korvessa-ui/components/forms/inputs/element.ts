import { useLabelling } from "korvessa-ui/components/forms/labelling";
import { omit, pickBy } from "korvessa-vendor/lodash";

/** What a form tells each of its controls besides value and handlers. Elements of the page would not understand it. */
export type FormNotes = Readonly<{
  error?: unknown;
  meta?: unknown;
  isAdmin?: boolean;
  isApp?: boolean;
  isAppOrPreview?: boolean;
  isAdminAndNotPreview?: boolean;
}>;

export const withoutFormNotes = <Props extends FormNotes>(props: Props): Omit<Props, keyof FormNotes> =>
  omit(props, ["error", "meta", "isAdmin", "isApp", "isAppOrPreview", "isAdminAndNotPreview"]);

/** A control reports what is in it, and null when that is nothing. */
export type ReportsText = Readonly<{
  onChange?: ((value: string | null) => void) | undefined;
  onBlur?: ((value?: string | null) => void) | undefined;
}>;

const ATTRIBUTES = new Set(
  [
    "id name className style title tabIndex disabled placeholder value defaultValue checked defaultChecked type step",
    "min max minLength maxLength size pattern required readOnly rows cols wrap multiple accept list form lang dir role",
    "autoComplete autoCapitalize autoCorrect autoFocus spellCheck inputMode enterKeyHint children ref",
    "onClick onFocus onBlur onInput onPaste onKeyDown onKeyPress onKeyUp onMouseDown onMouseEnter onMouseLeave",
  ].flatMap((names) => names.split(" ")),
);

/**
 * What an element of the page understands of a control's properties. A form hands the same ones to a control whatever
 * it is: how many stars there are, whether several labels can be chosen.
 */
export const attributesIn = <Props extends object>(props: Props): Partial<Props> =>
  pickBy(props, (_, name) => ATTRIBUTES.has(name) || /^(?:aria|data)-/.test(name));

type Valued = Readonly<{ currentTarget: Readonly<{ value: string }> }>;

const report = (handler: ReportsText["onChange"]) => (event: Valued) =>
  handler?.(event.currentTarget.value || null);

/** The attributes of an element that stands for a control. */
export function useElement<Props extends FormNotes & ReportsText & Readonly<{ id?: string | undefined }>>({
  onChange,
  onBlur,
  ...props
}: Props) {
  const labelling = useLabelling();
  return {
    ...labelling,
    ...attributesIn(props),
    id: props.id ?? labelling?.id,
    onChange: report(onChange),
    onBlur: report(onBlur),
  };
}

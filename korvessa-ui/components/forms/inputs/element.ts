import { useLabelling } from "korvessa-ui/components/forms/labelling";
import { omit } from "korvessa-vendor/lodash";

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
    ...withoutFormNotes(props),
    id: props.id ?? labelling?.id,
    onChange: report(onChange),
    onBlur: report(onBlur),
  };
}

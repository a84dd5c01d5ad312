/*
 * Shows a date picker whose code is loaded apart from the form. Until it has come, a placeholder
 * with the same class and style is drawn. The props declared here go on unchanged to the loaded
 * part, which decides about defaults and empty values.
 */
import { Pending } from "korvessa-ui/components/forms/fields/pending";
import type { FormNotes } from "korvessa-ui/components/forms/inputs/element";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import type { Moment, MomentInput } from "korvessa-utilities/common/dates";
import { Suspense } from "korvessa-vendor/react";
import type { CSSProperties } from "korvessa-vendor/react";

/**
 * The loaded part takes only a type from here, so the two modules do not depend on each other in a
 * circle at run time.
 */
const KitDatePicker = lazyPart(
  () => import("korvessa-ui/components/forms/fields/date-picker/kit-date-picker"),
);

export type DatePickerProps = FormNotes &
  Readonly<{
    /**
     * Left out, the picker keeps a date of its own; null or an empty text means a controlled
     * picker without a date.
     */
    value?: MomentInput;
    defaultValue?: MomentInput;
    /** Gets the date, null for none, and how it is written. */
    onChange?: ((date: Moment | null, text: string) => void) | undefined;
    onOk?: ((date: Moment) => void) | undefined;
    onBlur?: (() => void) | undefined;
    onFocus?: (() => void) | undefined;
    disabledDate?: ((date: Moment) => boolean) | undefined;
    /**
     * Without it the date is written as MM/DD/YYYY, also with `showTime`, so a format has to name
     * the time for it to be written.
     */
    format?: string | undefined;
    showTime?:
      | boolean
      | Readonly<{ format?: string; use12Hours?: boolean; minuteStep?: 5 | 10 | 15 | 30 }>
      | undefined;
    /** Offers today, or now. */
    showToday?: boolean | undefined;
    placeholder?: string | undefined;
    disabled?: boolean | undefined;
    className?: string | undefined;
    style?: CSSProperties | undefined;
    popupStyle?: CSSProperties | undefined;
    size?: "small" | "middle" | "large" | undefined;
  }>;

/** Chooses a day, and where it is wanted a time. */
const DatePicker = (props: DatePickerProps) => (
  <Suspense fallback={<Pending className={props.className} style={props.style} />}>
    <KitDatePicker {...props} />
  </Suspense>
);

export default DatePicker;

/*
 * Stands in for the real time picker until its code has loaded, so that forms do not carry the
 * component kit from the start. Props pass through unchanged, and the placeholder takes the same
 * `className`.
 */
import { Pending } from "korvessa-ui/components/forms/fields/pending";
import type { FormNotes } from "korvessa-ui/components/forms/inputs/element";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import type { Moment, MomentInput } from "korvessa-utilities/common/dates";
import { Suspense } from "korvessa-vendor/react";

/**
 * Made once for the module; made inside the component, it would be a new type on each render and
 * lose its state.
 */
const KitTimePicker = lazyPart(
  () => import("korvessa-ui/components/forms/fields/time-picker/kit-time-picker"),
);

export type TimePickerProps = FormNotes &
  Readonly<{
    /** As it is written by `format`, or a date. */
    value?: MomentInput;
    defaultValue?: MomentInput;
    /**
     * Gets a time object, not text in `format`, and null once the field is cleared.
     */
    onChange?: ((time: Moment | null) => void) | undefined;
    onBlur?: (() => void) | undefined;
    format?: string | undefined;
    use12Hours?: boolean | undefined;
    placeholder?: string | undefined;
    disabled?: boolean | undefined;
    className?: string | undefined;
  }>;

/** Chooses a time of the day. */
const TimePicker = (props: TimePickerProps) => (
  <Suspense fallback={<Pending className={props.className} />}>
    <KitTimePicker {...props} />
  </Suspense>
);

export default TimePicker;

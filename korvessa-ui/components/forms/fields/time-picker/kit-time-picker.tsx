/*
 * Wraps the kit's time picker so that it works on a parsed time while the form may hold text. The
 * time shown is kept in state: a choice sets it at once and then goes to `onChange`, and a new
 * `value` or `format` from outside replaces it.
 */
import type { TimePickerProps } from "korvessa-ui/components/forms/fields/time-picker/time-picker";
import { useLabelling } from "korvessa-ui/components/forms/labelling";
import dates from "korvessa-utilities/common/dates";
import type { Moment, MomentInput } from "korvessa-utilities/common/dates";
import { ConfigProvider, TimePicker } from "korvessa-vendor/antd";
import { useState } from "korvessa-vendor/react";

const parse = (value: MomentInput, format: string): Moment | null => {
  if (!value) return null;
  // Only text is read by `format`: "07:30 PM" with "hh:mm A" becomes half past seven in the
  // evening.
  const time = typeof value === "string" ? dates(value, format) : dates(value);
  return time.isValid() ? time : null;
};

export default function KitTimePicker({
  value,
  defaultValue,
  onChange,
  onBlur,
  format = "hh:mm A",
  use12Hours = true,
  ...rest
}: TimePickerProps) {
  const { placeholder, disabled, className } = rest;
  // The form may take the time in another shape than the one it gives.
  const [shown, setShown] = useState(() => parse(value, format));
  const [told, setTold] = useState({ value, format });
  // Setting state while rendering makes React render again at once, before anything is painted.
  // `told` must be set along with `shown`, or this condition would hold for ever.
  if (told.value !== value || told.format !== format) {
    setTold({ value, format });
    setShown(parse(value, format));
  }
  const take = (time: Moment | null): void => {
    setShown(time);
    onChange?.(time);
  };
  return (
    <ConfigProvider componentSize="large">
      <TimePicker
        {...useLabelling()}
        {...{ placeholder, disabled, className, format, use12Hours }}
        value={shown}
        defaultValue={parse(defaultValue, format)}
        classNames={{ popup: { root: "timeSelectPopup" } }}
        onChange={take}
        onBlur={() => onBlur?.()}
      />
    </ConfigProvider>
  );
}

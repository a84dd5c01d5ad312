/*
 * Translates the props of the form's date field into those of the kit's picker. Values become date
 * objects on the way in, and handlers are wrapped on the way out.
 */
import type { DatePickerProps } from "korvessa-ui/components/forms/fields/date-picker/date-picker";
import { useLabelling } from "korvessa-ui/components/forms/labelling";
import dates from "korvessa-utilities/common/dates";
import type { MomentInput } from "korvessa-utilities/common/dates";
import { ConfigProvider, DatePicker } from "korvessa-vendor/antd";

/**
 * Whatever is falsy, an empty text included, counts as no date and is not parsed.
 */
const toDate = (value: MomentInput) => (value ? dates(value) : undefined);

export default function KitDatePicker({
  value,
  defaultValue,
  onChange,
  onOk,
  onBlur,
  onFocus,
  disabledDate,
  format = "MM/DD/YYYY",
  showTime,
  showToday = true,
  popupStyle,
  ...rest
}: DatePickerProps) {
  // The props to hand on are named one by one; anything else in `rest` stops here and does not
  // reach the kit.
  const { placeholder, disabled, className, style, size } = rest;
  // The wrappers around `onBlur` and `onFocus` keep the kit's event from the caller, and a missing
  // text is reported as an empty one.
  return (
    <ConfigProvider componentSize="large">
      <DatePicker
        {...useLabelling()}
        {...{ placeholder, disabled, className, style, size, disabledDate, format, showTime }}
        // Null is a picker without a date; without a value at all the kit would keep one of its own.
        {...(value !== undefined && { value: toDate(value) ?? null })}
        defaultValue={toDate(defaultValue)}
        showNow={showToday}
        styles={{ popup: { root: popupStyle } }}
        onChange={(date, text) => onChange?.(date, String(text ?? ""))}
        onOk={onOk}
        onBlur={() => onBlur?.()}
        onFocus={() => onFocus?.()}
      />
    </ConfigProvider>
  );
}

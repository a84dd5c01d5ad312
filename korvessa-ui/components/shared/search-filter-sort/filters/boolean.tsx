import BooleanField from "korvessa-ui/components/forms/fields/boolean";
import { booleanTextsOf } from "korvessa-ui/components/shared/search-filter-sort/filters/filter-input";
import type { FilterInputProps } from "korvessa-ui/components/shared/search-filter-sort/filters/filter-input";
import { useGiven } from "korvessa-ui/hooks/use-given";
import { useEffect, useRef } from "korvessa-vendor/react";

/** An answer in words; null while there is none. */
export function displayValue(value: unknown, options: FilterInputProps["options"]): string | null {
  if (typeof value !== "boolean") return null;
  const { trueLabel, falseLabel } = booleanTextsOf(options);
  return value ? trueLabel || "Yes" : falseLabel || "No";
}

const answerOf = (value: unknown): boolean | "" => (typeof value === "boolean" ? value : "");

/** Asks for those who have said yes, or no. */
export function BooleanFilter({ value: given, options, onChange }: FilterInputProps) {
  const [value, setValue] = useGiven(answerOf(given));
  const report = (answer: boolean | ""): void =>
    onChange({ value: answer, displayValue: displayValue(answer, options) });
  const first = useRef(() => report(value));
  useEffect(() => first.current(), []);
  return (
    <BooleanField
      {...booleanTextsOf(options)}
      className="sfs_radio-group"
      inputClassName="sfs_radio left"
      // Nothing is chosen yet: the field itself would take that for a no.
      value={value}
      onChange={(answer) => {
        setValue(answer);
        report(answer);
      }}
    />
  );
}

export default BooleanFilter;

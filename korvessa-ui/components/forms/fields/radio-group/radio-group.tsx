/*
 * Draws a radio for each option and checks the one whose value equals the group's `value`. It
 * holds no state: a change goes to the parent's `onChange`, and the choice moves when a new
 * `value` comes back.
 */
import { Radio } from "korvessa-ui/components/forms/fields/radio/radio";
import type { RadioProps } from "korvessa-ui/components/forms/fields/radio/radio";
import { Unlabelled, useLabelling } from "korvessa-ui/components/forms/labelling";
import { useId } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";

type RadioOption = Pick<RadioProps, "name" | "value" | "label" | "icon">;

export type RadioGroupProps = Pick<RadioProps, "className" | "disabled" | "onBlur" | "onChange" | "onFocus"> &
  Readonly<{
    options: readonly RadioOption[];
    value?: RadioProps["value"];
    inputClassName?: string | undefined;
    children?: ReactNode;
  }>;

/** A row of radios, one for each option. */
export function RadioGroup({
  options,
  value,
  className,
  inputClassName,
  disabled,
  onBlur,
  onChange,
  onFocus,
  children,
}: RadioGroupProps) {
  // Becomes the `name` of the inputs, so two groups with the same options on one page do not take
  // each other's choice.
  const group = useId();
  // Option values must differ as text, since they serve as React keys: 1 and "1" would collide.
  // The check is strict, so a `value` of "1" does not select an option with 1.
  return (
    <div {...useLabelling()} className={className} role="radiogroup">
      <Unlabelled>
        {options.map((option) => (
          <Radio
            {...option}
            key={String(option.value)}
            checked={option.value === value}
            className={inputClassName}
            {...{ disabled, group, onBlur, onChange, onFocus }}
          />
        ))}
      </Unlabelled>
      {children}
    </div>
  );
}

export default RadioGroup;

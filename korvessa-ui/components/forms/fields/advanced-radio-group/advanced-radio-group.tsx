/*
 * Draws the radio group of the component kit, loaded by a lazy import, with nothing in its place
 * meanwhile. The kit gets the positions of the options as their values; the position is found from
 * the value on the way in and turned back into it on the way out.
 */
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { useLabelling } from "korvessa-ui/components/forms/labelling";
import type { RadioGroupProps } from "korvessa-vendor/antd";
import { Suspense } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";

const KitRadioGroup = lazyPart(() => import("korvessa-ui/components/shared/kit/radio-group"));

type Value = string | number | boolean;

type Props = Pick<RadioGroupProps, "buttonStyle" | "className" | "disabled" | "optionType" | "style"> &
  Readonly<{
    options: readonly Readonly<{ name: ReactNode; value: Value; disabled?: boolean }>[];
    value?: Value | null | undefined;
    onChange?: ((value: Value) => void) | undefined;
  }>;

/** Radios of the component kit, which can also look like buttons. Reports the chosen value as it was given. */
function AdvancedRadioGroup({ options, onChange, value, ...rest }: Props) {
  const { className, disabled, buttonStyle, optionType, style } = rest;
  const labelling = useLabelling();
  // Without a match this is -1, the position of no option, so no radio is chosen. The comparison
  // is strict: the text "1" does not find the number 1.
  const chosen = options.findIndex((option) => option.value === value);
  return (
    <Suspense>
      <KitRadioGroup
        {...labelling}
        {...{ className, disabled, buttonStyle, optionType, style }}
        options={options.map(({ name, disabled: isOff = false }, index) => ({
          label: name,
          value: index,
          disabled: isOff,
        }))}
        value={chosen}
        onChange={({ target }) => {
          // With the options true and false, choosing the second brings position 1 and reports the
          // boolean false. The check is on the option, not on its value, so false, 0 and an empty
          // text are reported too.
          const option = options[Number(target.value)];
          if (option) onChange?.(option.value);
        }}
      />
    </Suspense>
  );
}

export default AdvancedRadioGroup;

/*
 * Wraps `AdvancedSelect` in combobox mode to pick a font family. The value and its changes pass
 * straight through to the parent; the one piece of state here decides whether the options are
 * filtered.
 */
import { AdvancedSelect } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import type { AdvancedSelectProps } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import type { SelectKey } from "korvessa-ui/components/forms/fields/advanced-select/options";
import { clsx } from "korvessa-vendor/clsx";
import { useState } from "korvessa-vendor/react";

type FontPickerProps = Pick<
  AdvancedSelectProps,
  "value" | "options" | "className" | "onChange" | "placeholder"
> &
  Readonly<{ touched?: boolean | undefined; invalid?: boolean | undefined }>;

/**
 * An option's key doubles as its CSS font family, so the key must be a usable `font-family` value
 * for the text to show in that font.
 */
const inItself = (text: string, fontFamily: SelectKey) => (
  <span style={{ fontFamily: String(fontFamily) }}>{text}</span>
);

/** Chooses a font, or takes the name of another one. */
function FontPicker({ className, touched = false, invalid = false, ...rest }: FontPickerProps) {
  // Until somebody types, what stands there would hide all other fonts.
  const [isSearched, setIsSearched] = useState(false);
  // The flag is not set back, so filtering stays on from the first search until the field is
  // unmounted. The "error" class needs both `touched` and `invalid`.
  return (
    <AdvancedSelect
      {...rest}
      mode="combobox"
      showSearch
      hideQuotes
      className={clsx(className, touched && invalid && "error")}
      optionRenderer={inItself}
      filterOption={isSearched}
      onSearch={() => setIsSearched(true)}
    />
  );
}

export default FontPicker;

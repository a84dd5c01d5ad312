/*
 * Asks a question with two radio buttons and turns the text that the group reports back into a
 * boolean.
 */
import { RadioGroup } from "korvessa-ui/components/forms/fields/radio-group/radio-group";
import type { RadioGroupProps } from "korvessa-ui/components/forms/fields/radio-group/radio-group";

/**
 * A value left out counts as false and chooses No; an empty text matches neither option.
 */
type Props = Omit<RadioGroupProps, "options" | "onChange"> &
  Readonly<{
    onChange?: ((value: boolean) => void) | undefined;
    trueLabel?: string | undefined;
    /**
     * An empty label falls back to the default as well.
     */
    falseLabel?: string | undefined;
  }>;

/** Yes or no. */
const BooleanField = ({ value = false, onChange, trueLabel, falseLabel, ...rest }: Props) => (
  <RadioGroup
    {...rest}
    options={[
      { name: trueLabel || "Yes", value: true },
      { name: falseLabel || "No", value: false },
    ]}
    value={value}
    onChange={(chosen) => onChange?.(chosen === "true")}
  />
);

export default BooleanField;

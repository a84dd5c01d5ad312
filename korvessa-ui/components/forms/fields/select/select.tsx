/*
 * Draws a select from a list that may mix plain choices and labelled groups. Each choice, grouped
 * or not, goes through toChoice, so texts, numbers and objects end up as the same name and value
 * pair. The blank option comes first and children come after the list.
 */
import type { ChoiceOption } from "korvessa-ui/components/forms/fields/select/choices";
import { toChoice } from "korvessa-ui/components/forms/fields/select/choices";
import { OptGroup, Option, Select as SelectInput } from "korvessa-ui/components/forms/inputs";
import type { SelectProps as SelectInputProps } from "korvessa-ui/components/forms/inputs/select";
import { clsx } from "korvessa-vendor/clsx";

type Group = Readonly<{ type: "optgroup"; label: string; options: readonly ChoiceOption[] }>;

type SelectProps = SelectInputProps &
  Readonly<{
    options?: readonly (ChoiceOption | Group)[] | undefined;
    /** Offers an empty option first, which stands for nothing. */
    includeBlank?: boolean | undefined;
  }>;

/**
 * Told apart by the "options" key alone; the type field is not looked at.
 */
const isGroup = (option: ChoiceOption | Group): option is Group =>
  typeof option === "object" && "options" in option;

/**
 * The key is the value as text, so the number 1 and the text "1" in one list would clash.
 */
const toOption = (option: ChoiceOption) => {
  const { name, value } = toChoice(option);
  return <Option key={String(value)} name={name} value={value} />;
};

/** The browser's own select. */
const Select = ({ options = [], includeBlank = false, className, children, ...rest }: SelectProps) => (
  <SelectInput {...rest} className={clsx("select", className)}>
    {includeBlank && <Option name="" value="" />}
    {options.map((option) =>
      isGroup(option) ? (
        <OptGroup key={option.label} label={option.label}>
          {option.options.map(toOption)}
        </OptGroup>
      ) : (
        toOption(option)
      ),
    )}
    {children}
  </SelectInput>
);

export default Select;

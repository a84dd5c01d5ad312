/*
 * Chooses the input in which a rule's value is entered. `getFieldValueByAttribute` settles the
 * filter type, falling back to a default, and returns a form field that fits it. Yes-or-no
 * questions go through `AnswerSelect`, which translates between the booleans in the form and the
 * text keys of the select. A type without a case throws, so a new kind of question needs its case
 * here before it is offered.
 */
import { Field } from "korvessa-ui/components/forms/field";
import type { FormInput } from "korvessa-ui/components/forms/field";
import { LabeledAdvancedSelect } from "korvessa-ui/components/forms/formatted/labeled/advanced-select";
import { MeetingSelect } from "korvessa-ui/components/forms/formatted/labeled/meeting-select-field";
import { LabeledNumber } from "korvessa-ui/components/forms/formatted/labeled/number";
import { LabeledText } from "korvessa-ui/components/forms/formatted/labeled/text";
import type { MappedAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import { booleanTextsOf } from "korvessa-ui/components/shared/search-filter-sort/filters/filter-input";
import {
  getFilterTypeOrDefault,
  LIST_FILTER_KEYS,
  LIST_FILTER_TYPES,
  onEnter,
} from "korvessa-utilities/constants/list-filter";
import type { ComponentProps, ReactNode } from "korvessa-vendor/react";

const { TRUE_KEY, FALSE_KEY } = LIST_FILTER_KEYS;
const { BOOLEAN, DATE, LIST, MEETING, NUMBER, STRING } = LIST_FILTER_TYPES;

const ANSWERS = new Map<unknown, boolean>([
  [TRUE_KEY, true],
  [FALSE_KEY, false],
]);
/**
 * Whatever is not a boolean, such as the missing value of a new rule, becomes null, which matches
 * neither answer.
 */
const keyOf = (value: unknown): string | null =>
  typeof value === "boolean" ? (value ? TRUE_KEY : FALSE_KEY) : null;

type SelectProps = ComponentProps<typeof LabeledAdvancedSelect>;

/** The select knows texts, the filter yes and no. */
const AnswerSelect = ({ input, ...rest }: SelectProps & Readonly<{ input?: FormInput }>) => (
  <LabeledAdvancedSelect
    {...rest}
    {...(input && {
      input: {
        ...input,
        value: keyOf(input.value),
        // `??` matters here: `FALSE_KEY` yields `false`, which `||` would turn into null, and the
        // rule would then be refused as incomplete. A key that is neither of the two does become
        // null.
        onChange: (key: unknown) => input.onChange(ANSWERS.get(key) ?? null),
      },
    })}
  />
);

const CLASS = "m-dark m-medium";

type Options = Readonly<{ canChange?: boolean | undefined; onSubmit?: (() => void) | undefined }>;

/** The field in which a rule's value is entered, by what is asked about. */
export function getFieldValueByAttribute(
  attribute: MappedAttribute | null | undefined,
  name: string,
  { canChange = true, onSubmit }: Options,
): ReactNode {
  // A row whose question has not been picked has no attribute. It then passes an empty object, so
  // the default type applies and the row still gets a field.
  const type = getFilterTypeOrDefault({ ...(attribute?.filterType && { filterType: attribute.filterType }) });
  const common = { name, className: CLASS, disabled: !canChange };
  const control = { disabled: !canChange, onKeyDown: onEnter(onSubmit) };
  const choice = { disabled: !canChange, placeholder: "Pick a value" };
  switch (type) {
    case MEETING:
      return (
        <Field {...common} component={MeetingSelect} field={{ includeBlank: true, disabled: !canChange }} />
      );
    case LIST: {
      // Attributes of labels carry these options once their label set has arrived; until then the
      // select is empty.
      const options = attribute?.listFilterBuilderRuleOptions ?? [];
      return <Field {...common} component={LabeledAdvancedSelect} field={{ ...choice, options }} />;
    }
    case BOOLEAN:
    case DATE: {
      // Dates share this case because they are asked about by whether there is one. An attribute's
      // own texts win over TRUE and FALSE, also when it names just one of them.
      const { trueLabel, falseLabel } = booleanTextsOf(attribute?.options);
      const options = [
        { key: TRUE_KEY, text: trueLabel || "TRUE" },
        { key: FALSE_KEY, text: falseLabel || "FALSE" },
      ];
      return <Field {...common} component={AnswerSelect} field={{ ...choice, options }} />;
    }
    case STRING:
      return (
        <Field
          {...common}
          component={LabeledText}
          field={{ ...control, placeholder: "Type your filter..." }}
        />
      );
    case NUMBER:
      return (
        <Field
          {...common}
          component={LabeledNumber}
          field={{ ...control, min: 0, placeholder: "Type your number..." }}
        />
      );
    default:
      throw new Error(`Unsupported filter type ${type}, label ${attribute?.label}`);
  }
}

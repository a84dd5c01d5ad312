/*
 * Draws a row for each rule: the question, the comparator and the value. The rows come from
 * `fields` and what they hold from `searchBy`; the two are matched by index and so must describe
 * the same array. The question picked in a row leads to its attribute, which in turn decides the
 * comparators offered and the kind of value field. Changes go straight to the form, and the next
 * render reads them back.
 */
import { Field } from "korvessa-ui/components/forms/field";
import { LabeledAdvancedSelect } from "korvessa-ui/components/forms/formatted/labeled/advanced-select";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { MappedAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import { getFieldValueByAttribute } from "korvessa-ui/components/shared/lists/list-filter/field-value";
import { getComparatorsByAttributeFilterType } from "korvessa-utilities/constants/list-filter";
import type { ReactNode } from "korvessa-vendor/react";

/** A list of the form's rows. */
export type Rows = Readonly<{
  /**
   * `name` is the path of the row in the form, such as `searchBy[0]`, and is put before the names
   * of the row's three fields.
   */
  map: <Result>(draw: (name: string, index: number) => Result) => Result[];
  push: (row: object) => void;
  remove: (index: number) => unknown;
  length?: number | undefined;
}>;

/** A rule as the form holds it while it is made. */
export type Rule = Readonly<{ fieldKey?: string | null; comparator?: string | null; value?: unknown }>;

type Props = Readonly<{
  fields: Rows;
  /**
   * May be shorter than the rows or have gaps, which is why entries are read with `?.` below.
   */
  searchBy: readonly (Rule | undefined)[];
  attributes: readonly MappedAttribute[];
  canChange?: boolean | undefined;
  change: (field: string, value: unknown) => void;
  onSubmit?: (() => void) | undefined;
}>;

const CLASS = "m-dark m-medium";

const comparatorsFor = (attribute: MappedAttribute | undefined) =>
  attribute
    ? getComparatorsByAttributeFilterType({
        ...(attribute.filterType && { filterType: attribute.filterType }),
        ...(attribute.comparator && { comparator: attribute.comparator }),
      })
    : [];

/** The attribute with the removed label for which a rule asks; without one the attribute itself. */
function withRemovedLabel(
  attribute: MappedAttribute | undefined,
  value: unknown,
): MappedAttribute | undefined {
  const labels = attribute?.listFilterBuilderRuleOptions ?? [];
  // In these cases the very same object has to be returned: the caller compares by identity to
  // learn whether a label is missing, so a copy would show the notice on a rule that is in order.
  // No labels at all is no proof of a removal, as their set may not have arrived.
  if (typeof value !== "string" || labels.length === 0 || labels.some(({ key }) => key === value))
    return attribute;
  // With `housing` as the only known label and a value of `streets`, the select gets both, and the
  // second reads "Removed label".
  const removed = { _id: value, key: value, labelKey: null, isSystem: false, text: "Removed label" };
  // A copy, because several rows may ask about the same attribute, and the removed label belongs
  // to this one alone.
  return { ...attribute, listFilterBuilderRuleOptions: [...labels, removed] };
}

/** The rules of a saved filter: what is asked, how it is compared, and with what. */
export function ListFilterBuilderRules({
  fields,
  searchBy,
  attributes,
  canChange = true,
  change,
  onSubmit,
}: Props): ReactNode {
  // An attribute without a key could not be found again from a rule, so it is not offered.
  const questions = attributes.flatMap(({ key, label }) => (key ? { key, text: label } : []));
  // Decides about the buttons: of three rows each can be removed and the third can add, while a
  // single row cannot be removed, so there is a last row left to add from.
  const count = fields.length ?? 0;
  return fields.map((name, index) => {
    // The test of `key` itself is needed: in a new row `fieldKey` is undefined, which would
    // otherwise match the first attribute without a key.
    const attribute = attributes.find(({ key }) => key && key === searchBy[index]?.fieldKey);
    const offered = withRemovedLabel(attribute, searchBy[index]?.value);
    // What was chosen for another question means nothing to this one.
    const clear = (): void => {
      // With both set to null the rule counts as incomplete, so the filter cannot be saved until
      // they are chosen anew.
      change(`${name}.comparator`, null);
      change(`${name}.value`, null);
    };
    const common = { className: CLASS, component: LabeledAdvancedSelect, disabled: !canChange };
    return (
      <div key={name} className="collections-filter_rule">
        <Field
          {...common}
          name={`${name}.fieldKey`}
          field={{
            options: questions,
            placeholder: "Pick a question",
            disabled: !canChange,
            onSelect: clear,
          }}
        />
        <Field
          {...common}
          name={`${name}.comparator`}
          field={{
            options: comparatorsFor(attribute),
            placeholder: "Pick a comparator",
            disabled: !canChange,
          }}
        />
        {getFieldValueByAttribute(offered, `${name}.value`, { canChange, onSubmit })}
        {canChange && (
          <div className="collections-filter_actions">
            {count > 1 && (
              <button
                type="button"
                className="button button--dark-hollow button--medium"
                aria-label="Remove the rule"
                onClick={() => fields.remove(index)}
              >
                <Icon name="far fa-times" />
              </button>
            )}
            {index === count - 1 && (
              <button
                type="button"
                className="button button--orange button--medium"
                aria-label="Add a rule"
                onClick={() => fields.push({})}
              >
                <Icon name="far fa-plus" />
              </button>
            )}
          </div>
        )}
        {offered !== attribute && (
          <p className="collections-filter_lost" role="status">
            The label of this rule was removed. Pick another one, or remove the rule.
          </p>
        )}
      </div>
    );
  });
}

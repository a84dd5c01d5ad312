/*
 * Draws a line with two dropdowns for each sort rule of a saved filter: the attribute to sort by
 * and the order. The rows arrive as field names and the inputs are bound through names built from
 * them, so no values are held here.
 */
import { Field } from "korvessa-ui/components/forms/field";
import { LabeledAdvancedSelect } from "korvessa-ui/components/forms/formatted/labeled/advanced-select";
import type { MappedAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import type { Rows } from "korvessa-ui/components/shared/lists/list-filter/rules";
import { SORT_ORDER_OPTIONS } from "korvessa-utilities/constants/sfs";
import type { ReactNode } from "korvessa-vendor/react";

type Props = Readonly<{
  fields: Rows;
  attributes: readonly MappedAttribute[];
  canChange?: boolean | undefined;
}>;

/** How a list with a saved filter is sorted: by anything but labels, of which a record has many. */
export function ListFilterBuilderSortBy({ fields, attributes, canChange = true }: Props): ReactNode {
  // Filters and converts in one go: an attribute without a key, or with a label set, gives an
  // empty array and so drops out.
  const options = attributes.flatMap(({ key, label, labelSet }) =>
    key && !labelSet ? { key, text: label } : [],
  );
  const common = {
    className: "m-dark m-medium",
    component: LabeledAdvancedSelect,
    disabled: !canChange,
  };
  // The row's name is both the React key and the prefix of its inputs: a row named sort[0] gives
  // sort[0].field and sort[0].order. Names therefore have to be unique.
  return fields.map((name) => (
    <div key={name} className="collections-filter_rule">
      <span className="collections-filter_label">Sort by:</span>{" "}
      <Field {...common} name={`${name}.field`} field={{ options, disabled: !canChange }} />
      <Field
        {...common}
        name={`${name}.order`}
        field={{ options: SORT_ORDER_OPTIONS, disabled: !canChange }}
      />
    </div>
  ));
}

/*
 * Lets labels be chosen from those that a search by name finds. The typed text is state of
 * `LabelSelect` and goes two ways: back into the picker's search field, and as a search term to
 * `FoundLabels`, which looks the labels up and renders `Picker` with them. `Picker` turns the
 * records into options.
 */
import { labelToFormValue } from "korvessa-ui/components/forms/helpers/labels/to-form-values";
import { AdvancedResponsePicker } from "korvessa-ui/components/shared/advanced-response-picker";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import labelsBySearch from "korvessa-ui/containers/helpers/labels/by-search-data";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { StoreState } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import { COMPARATOR_OPERATOR } from "korvessa-utilities/constants/list-filter";
import { pick } from "korvessa-vendor/lodash";
import { useState } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

type PickerProps = ComponentProps<typeof AdvancedResponsePicker>;

export type LabelSelectProps = Omit<PickerProps, "options" | "value"> &
  Readonly<{
    value?: PickerProps["value"] | "" | null;
    labelSetId?: string | undefined;
    collectionName?: string | undefined;
    excludeIds?: readonly string[] | undefined;
    /** Without a label set there is nothing to choose from. */
    requireLabelSetId?: boolean | undefined;
  }>;

type PickerOfLabels = Omit<PickerProps, "options"> & Readonly<{ labels?: readonly RecordIn<"labels">[] }>;

/**
 * A label for which `labelToFormValue` gives null or undefined becomes an empty list, which
 * `flatMap` removes. Missing `labels` give no options.
 */
const Picker = ({ labels = [], ...rest }: PickerOfLabels) => (
  <AdvancedResponsePicker {...rest} options={labels.flatMap((label) => labelToFormValue(label) ?? [])} />
);

/**
 * The names in `filterProps` have to match the props that `LabelSelect` passes on below.
 */
const FoundLabels = compose(
  withReduxConnect(({ auth }: StoreState) => ({ communityId: auth.get("communityId") })),
  labelsBySearch()({ filterProps: ["collectionName", "labelSetId", "excludeIds"] }),
)(Picker);

/**
 * Of the remaining props only these reach the picker. A prop that is not listed is silently
 * dropped, so a new one needs an entry here as well.
 */
const PICKER = [
  "onChange",
  "allowNewOption",
  "hideColorSelection",
  "label",
  "helpText",
  "className",
  "disabled",
] as const;

/** Chooses labels; where it is allowed, new ones are made on the way. */
export function LabelSelect({
  value,
  searchFieldValue: initial = "",
  allowMultiple = false,
  requireLabelSetId = false,
  labelSetId,
  collectionName,
  excludeIds,
  ...rest
}: LabelSelectProps) {
  // `searchFieldValue` is only the starting text: a later change of that prop has no effect,
  // because state reads its initial value once.
  const [searched, setSearched] = useState(initial);
  // A form may hold an empty string or null for no choice; both become an empty list here.
  const picker = {
    ...pick(rest, PICKER),
    value: value || [],
    allowMultiple,
    searchFieldValue: searched,
    onSearchFieldChange: setSearched,
  };
  // `Picker` without labels offers no options and starts no search. The typed text lives above
  // both branches, so it survives when a label set arrives and `FoundLabels` takes over.
  if (requireLabelSetId && !labelSetId) return <Picker {...picker} />;
  // The term is used only when something has been typed; otherwise `searchBy` is an empty list and
  // the name does not narrow the search.
  const term = { field: "name", value: searched, comparator: COMPARATOR_OPERATOR.REGEX, disjunctive: true };
  return (
    <FoundLabels
      {...picker}
      {...{ labelSetId, collectionName, excludeIds }}
      searchBy={searched ? [term] : []}
    />
  );
}

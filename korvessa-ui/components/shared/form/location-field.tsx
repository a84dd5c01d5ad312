import { containsTyped } from "korvessa-ui/components/forms/fields/advanced-select/options";
import { Field } from "korvessa-ui/components/forms/field";
import { LabeledAdvancedSelect as AdvancedSelectLabeled } from "korvessa-ui/components/forms/formatted/labeled/advanced-select";
import { useState } from "korvessa-vendor/react";

type Props = Readonly<{
  locations?: readonly Readonly<{ _id?: string | undefined; name?: string | undefined }>[] | undefined;
  /** What is typed can be chosen as a place too. */
  allowFreeEntry?: boolean | undefined;
  /** Asks the caller for places of the typed name. */
  enableSearch?: boolean | undefined;
  onSearch?: ((text: string) => void) | undefined;
  disabled?: boolean | undefined;
}>;

/** Where a private meeting takes place: one of the known places, or what somebody types. */
export function LocationField({
  locations = [],
  allowFreeEntry = false,
  enableSearch = false,
  onSearch,
  disabled,
}: Props) {
  const [typed, setTyped] = useState("");
  const known = locations.flatMap(({ _id, name = "" }) => (_id ? { key: _id, text: name } : []));
  const search = (text: string): void => {
    if (enableSearch) onSearch?.(text);
    if (allowFreeEntry) setTyped(text.trim());
  };
  const options = typed ? [...known, { key: typed, text: typed }] : known;
  return (
    <Field
      name="_locationIdOrName"
      component={AdvancedSelectLabeled}
      label="Location"
      field={{
        options,
        // An empty entry takes a choice back; alone it would look like a list that fails.
        includeBlank: options.length > 0,
        showSearch: true,
        filterOption: containsTyped,
        onSearch: search,
        notFoundContent: (
          <span style={{ color: "var(--ink)" }}>
            {allowFreeEntry ? "Type where you want to meet." : "There is no free place of this name."}
          </span>
        ),
        disabled,
      }}
    />
  );
}

import { Field } from "korvessa-ui/components/forms/field";
import AdvancedSelectLabeled from "korvessa-ui/components/forms/formatted/labeled/advanced-select";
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
  return (
    <Field
      name="_locationIdOrName"
      component={AdvancedSelectLabeled}
      label="Location"
      field={{
        options: typed ? [...known, { key: typed, text: typed }] : known,
        includeBlank: true,
        showSearch: true,
        optionFilterProp: "text",
        onSearch: search,
      }}
      disabled={disabled}
    />
  );
}

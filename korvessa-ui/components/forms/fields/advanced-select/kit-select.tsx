/*
 * Translates between the app's select and the Select and AutoComplete of the component kit. Keys
 * pass toShown on their way to the kit and toKey on their way back, so the parent deals only in
 * its own keys. The chosen value belongs to the parent, while this component itself keeps whether
 * the list is open.
 */
import type {
  AdvancedSelectProps,
  SelectValue,
} from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import {
  containsTypedIn,
  entriesOf,
  keysFor,
  toKitOptions,
} from "korvessa-ui/components/forms/fields/advanced-select/options";
import type { SelectKey } from "korvessa-ui/components/forms/fields/advanced-select/options";
import { useListHeight } from "korvessa-ui/components/forms/fields/advanced-select/use-list-height";
import { attributesIn } from "korvessa-ui/components/forms/inputs/element";
import { useLabelling } from "korvessa-ui/components/forms/labelling";
import { AutoComplete, Select } from "korvessa-vendor/antd";
import { pick } from "korvessa-vendor/lodash";
import { useState } from "korvessa-vendor/react";
import type { KeyboardEvent } from "korvessa-vendor/react";

/**
 * Its empty key is what report turns into null when includeBlank is set.
 */
const BLANK = { key: "", text: "" };

/** Where several can be chosen, the kit takes Tab for a choice, which takes back one that was made. It only leaves. */
const leaveWithTab = (event: KeyboardEvent): void => {
  if (event.key === "Tab") event.stopPropagation();
};

/**
 * Array.isArray alone does not narrow a union with a readonly array, so the type is stated here.
 */
const isList = (value: unknown): value is readonly SelectKey[] => Array.isArray(value);

export default function KitSelect({
  options: given = [],
  value = null,
  onChange,
  onSelect,
  onSearch,
  mode = "default",
  optionRenderer = (text) => text,
  includeBlank = false,
  hideQuotes = false,
  defaultActive = false,
  closesOnSelect = false,
  showSearch = false,
  filterOption,
  optionFilterProp = "text",
  showArrow = true,
  dropdownMatchSelectWidth = true,
  dropdownClassName,
  goneText,
  ...rest
}: AdvancedSelectProps) {
  const labelling = useLabelling();
  const listHeight = useListHeight();
  const [isOpen, setIsOpen] = useState(defaultActive);
  const options = includeBlank ? [BLANK, ...given] : given;
  // With hideQuotes the key '"Open Sans", serif' is held as 'Open Sans, serif', and toKey finds
  // the entry with the quotation marks again. A text that belongs to no entry comes back as it is.
  const { toShown, toKey } = keysFor(options, hideQuotes);
  const isMany = mode === "multiple" || mode === "tags";

  const toKitValue = () => {
    if (isList(value)) return value.map(toShown);
    // An empty text is a real choice only if the caller's own options have that key. The blank
    // entry does not count, which is why given is searched and not options.
    const isUnset = value === null || (value === "" && !entriesOf(given).some(({ key }) => key === ""));
    // The kit would show a chosen empty text instead of the placeholder, and without a value what was chosen last.
    return isUnset ? (isMany ? [] : null) : isMany ? [toShown(value)] : toShown(value);
  };
  const report = (chosen: SelectValue | undefined): void => {
    // Both null and undefined are reported as null. An empty text becomes null only with
    // includeBlank; otherwise it goes through toKey like other keys.
    if (isList(chosen)) onChange?.(chosen.map(toKey));
    else onChange?.(chosen == null || (includeBlank && chosen === "") ? null : toKey(chosen));
  };
  // Later entries win, so the caller's attributes replace those of the labelling. The id is set
  // after both and falls back to the labelling's where the caller has none.
  const common = {
    // Without a label the placeholder is its name.
    ...(!labelling?.["aria-labelledby"] && { "aria-label": rest.placeholder }),
    ...labelling,
    ...attributesIn(rest),
    ...pick(rest, ["notFoundContent", "defaultActiveFirstOption", "getPopupContainer"]),
    id: rest.id ?? labelling?.id,
    options: toKitOptions(options, optionRenderer, toShown),
    open: isOpen,
    onOpenChange: setIsOpen,
    listHeight,
    popupMatchSelectWidth: dropdownMatchSelectWidth,
    classNames: { popup: { root: dropdownClassName } },
    ...(!showArrow && { suffix: null }),
    onChange: report,
    // The list is open or closed by the state alone, so closing it after a choice means setting
    // that state.
    onSelect: (key: SelectKey) => {
      onSelect?.(toKey(key));
      if (closesOnSelect) setIsOpen(false);
    },
  };
  // Here filterOption goes to the kit as given, without the accent-aware default that the select
  // below puts in.
  if (mode === "combobox")
    return <AutoComplete {...common} value={toKitValue()} showSearch={{ filterOption, onSearch }} />;
  return (
    <Select
      {...common}
      value={toKitValue()}
      mode={isMany ? mode : undefined}
      labelRender={goneText ? ({ label }) => label ?? goneText : undefined}
      onInputKeyDown={isMany ? leaveWithTab : undefined}
      showSearch={
        (showSearch || isMany) && {
          onSearch,
          // The kit's own filter wants accents as they are stored.
          filterOption:
            filterOption === undefined || filterOption === true
              ? containsTypedIn(optionFilterProp)
              : filterOption,
        }
      }
    />
  );
}

/*
 * Lets people type the text of a filter. Typing changes local state alone; `onChange` hears of it
 * on blur, on Enter or Escape, or by the button, so a list is not asked anew for each letter. The
 * last three also call `doClose`, after the report.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import type { FilterInputProps } from "korvessa-ui/components/shared/search-filter-sort/filters/filter-input";
import { useIntl } from "korvessa-vendor/react-intl";
import { useState } from "korvessa-vendor/react";

/** Asks for those whose field holds a text. */
export function InputFilter({ value: given, filterLabel, onChange, doClose }: FilterInputProps) {
  // The given value seeds the field at mount. A number is written out as text; a boolean, a list
  // or nothing starts it empty.
  const [text, setText] = useState(
    typeof given === "number" ? `${given}` : typeof given === "string" ? given : "",
  );
  const intl = useIntl();
  // With a tag function `formatMessage` may answer in pieces; they are joined because a
  // placeholder and an aria-label need one plain string.
  const about = (id: string, defaultMessage: string): string =>
    [intl.formatMessage({ id, defaultMessage }, { filter: () => filterLabel ?? "" })].flat().join("");
  const general = intl.formatMessage({ id: "filter", defaultMessage: "Filter" });
  const report = (): void => onChange({ value: text, displayValue: text });
  const finish = (): void => {
    report();
    doClose();
  };
  return (
    <div className="sfs_filter-search">
      <input
        type="text"
        className="sfs_filter-search-input"
        value={text}
        placeholder={filterLabel ? about("filter.by", "Filter by <filter></filter>") : general}
        aria-label={
          filterLabel ? about("filter.input.field.for", "Filter input field for <filter></filter>") : general
        }
        onChange={({ target }) => setText(target.value)}
        onKeyDown={({ key }) => {
          // Escape keeps what was typed, just as Enter does: it reports before closing.
          if (key === "Enter" || key === "Escape") finish();
        }}
        onBlur={report}
      />
      <button
        type="button"
        className="sfs_filter-search-go"
        aria-label={intl.formatMessage({
          id: "go.search.with.filters",
          defaultMessage: "Go search with filters.",
        })}
        onClick={finish}
      >
        <Icon name="far fa-level-up" />
      </button>
    </div>
  );
}

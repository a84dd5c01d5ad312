/*
 * Draws the search field, the number of found records, the filters passed as children and a button
 * that leads back to the results. The field is controlled: each keystroke goes out through
 * `onChange` and comes back as `text`, so this box holds nothing but a ref to the input. Whether
 * it is open is also the parent's decision and shows here as class names; the children are
 * rendered either way.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { clsx } from "korvessa-vendor/clsx";
import { useEffect, useRef } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";
import { useIntl } from "korvessa-vendor/react-intl";

/** The phone's header gives the focus to the field of this id. */
export const GLOBAL_SEARCH_INPUT = "global-search-input";

type Props = PropsWithChildren<
  Readonly<{
    text: string;
    onChange: (text: string) => void;
    /** The filters below the field are shown. */
    isOpen: boolean;
    /**
     * Called by the button at the bottom, and by Enter or Escape in the field.
     */
    onShowResults: () => void;
    /** How many records are found, in words. */
    preview: string;
    /**
     * Shows a mark that filters are set, apart from the text in the field.
     */
    isFiltered: boolean;
    /**
     * Takes away the text field alone; the filters, the preview and the button stay.
     */
    isDisabled?: boolean;
    focusOnRender?: boolean;
  }>
>;

/** The box in which a text is searched for everywhere in a list. Its filters are the children. */
export function GlobalSearch({
  text,
  onChange,
  isOpen,
  onShowResults,
  preview,
  isFiltered,
  isDisabled = false,
  focusOnRender = false,
  children,
}: Props) {
  const intl = useIntl();
  const input = useRef<HTMLInputElement>(null);
  // Runs after mount, when the ref is filled, and again if the flag changes. With a disabled
  // search there is no input, so the optional call does nothing.
  useEffect(() => {
    if (focusOnRender) input.current?.focus();
  }, [focusOnRender]);
  const search = intl.formatMessage({ id: "search", defaultMessage: "Search" });
  return (
    <div className={clsx("global-search", isOpen && "m-show", isDisabled && "m-disabled")}>
      {!isDisabled && (
        <div className="global-search_field" role="search">
          <Icon name="far fa-search" />
          <input
            ref={input}
            id={GLOBAL_SEARCH_INPUT}
            className="global-search_input"
            type="search"
            enterKeyHint="search"
            autoComplete="off"
            value={text}
            placeholder={search}
            aria-label={search}
            onChange={({ target }) => onChange(target.value)}
            onKeyDown={({ key }) => {
              // The text has already been reported while typing, so these keys need not send it
              // again.
              if (key === "Enter" || key === "Escape") onShowResults();
            }}
          />
          {text && (
            <button
              type="button"
              className="global-search_go"
              aria-label={intl.formatMessage({ id: "clear.search", defaultMessage: "Clear the search" })}
              onClick={() => {
                onChange("");
                // The clear button disappears once the text is empty; without this the focus would
                // be lost with it.
                input.current?.focus();
              }}
            >
              <Icon name="far fa-times" />
            </button>
          )}
        </div>
      )}
      {isFiltered && <span className="global-search_filter-on" />}
      <span className={clsx("global-search_preview", !isOpen && "m-closed")} role="status">
        {preview}
      </span>
      {children}
      <button type="button" className="button global-search_show-results" onClick={onShowResults}>
        {intl.formatMessage({ id: "show.results", defaultMessage: "Show results" })}
        {preview && ` (${preview})`}
      </button>
    </div>
  );
}

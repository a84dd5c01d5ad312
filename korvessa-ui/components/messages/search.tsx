/*
 * Draws a search field with a button and passes what happens in it on to the handlers of its
 * parent. It keeps no text of its own, so the browser's input holds it unless the parent gives a
 * `value`. The connection, read from a context, decides whether field and button can be used and
 * whether the hint is shown.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { useDeviceData } from "korvessa-ui/hooks/use-device-data";
import { Suspense, useContext } from "korvessa-vendor/react";
import type { ChangeEvent, ComponentProps, KeyboardEvent } from "korvessa-vendor/react";

const Tooltip = lazyPart(() => import("korvessa-ui/components/shared/kit/tooltip"));

type Press = (event: KeyboardEvent | globalThis.KeyboardEvent) => void;

type Props = Omit<ComponentProps<"input">, "onChange" | "onKeyDown" | "onKeyUp" | "type"> &
  Readonly<{
    onChange?: ((event: ChangeEvent<HTMLInputElement>) => void) | undefined;
    onKeyDown?: Press | undefined;
    onKeyUp?: Press | undefined;
    /** The text was taken away. */
    onClear: () => void;
    disableWhenOffline?: boolean | undefined;
  }>;

/**
 * Handed straight to the handlers and never dispatched, so its `target` is null and it does not
 * bubble. Handlers can rely on the key, not on the element.
 */
const pressEnter = (): globalThis.KeyboardEvent =>
  new KeyboardEvent("keydown", { key: "Enter", code: "Enter", keyCode: 13, which: 13 });

/** Takes the words of a search. Its button does what Enter does. */
export function SearchInput({
  onChange,
  onKeyDown,
  onKeyUp,
  onClear,
  placeholder = "Search...",
  disableWhenOffline = true,
  className,
  ...rest
}: Props) {
  const isConnected = useContext(OfflineContext);
  const { isMobile } = useDeviceData({ name: "SearchInput" });
  // With `disableWhenOffline` set to false the field stays usable without a connection, and no
  // hint appears.
  const disabled = disableWhenOffline && !isConnected;
  return (
    <div className={className}>
      <button
        type="button"
        className="searchButton"
        aria-label="Search"
        disabled={disabled}
        onClick={() => {
          // Both handlers get this one event, so `onKeyUp` too sees the type "keydown".
          const event = pressEnter();
          onKeyDown?.(event);
          onKeyUp?.(event);
        }}
      >
        <Icon name="far fa-search" />
      </button>
      <input
        aria-label={placeholder}
        {...rest}
        type="search"
        className="searchInput"
        // Beside a button a phone has room for no more.
        placeholder={isMobile ? "Search" : placeholder}
        disabled={disabled}
        onChange={(event) => {
          // An emptied field calls both handlers, `onClear` first, however the text was removed.
          if (event.target.value === "") onClear();
          onChange?.(event);
        }}
        onKeyDown={onKeyDown}
        onKeyUp={onKeyUp}
      />
      {/* Lies over the field instead of around it: what was typed there stays when the hint comes or goes. */}
      {disabled && (
        <Suspense fallback={null}>
          <Tooltip placement="topLeft" title="Search unavailable in offline mode.">
            <span className="searchHint" />
          </Tooltip>
        </Suspense>
      )}
    </div>
  );
}

/*
 * Joins locations to their map features and lets someone narrow them by typed words, then reports
 * the chosen place with its map. Each render builds the options anew from the props, filters them
 * by the text in state and puts those that begin with the typed text first. The list and the Enter
 * key both use that same order and end in the same choosing step. Whether the list is open is a
 * separate state, so the text stays when it closes.
 */
import { foldedText } from "korvessa-platform/documents/folded-text";
import { FEATURE_ICON } from "korvessa-ui/components/maps/constants";
import type { Feature } from "korvessa-ui/components/maps/layers";
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import { Icon } from "korvessa-ui/components/shared/icon";
import { useClickOutside } from "korvessa-ui/components/shared/search-filter-sort/use-click-outside";
import { clsx } from "korvessa-vendor/clsx";
import { sortBy } from "korvessa-vendor/lodash";
import { useCallback, useRef, useState } from "korvessa-vendor/react";

type Named = Readonly<{ name?: string | undefined }>;

/** By feature, what is to be found there. */
export type MapFeaturesRelated = Readonly<
  Record<string, Readonly<{ organizations: readonly Named[]; meetings: readonly Named[] }>>
>;

export type SearchBarProps = Readonly<{
  mapId?: string | undefined;
  locations?: readonly Readonly<{ _id: string; name: string }>[] | undefined;
  features?: readonly Feature[] | undefined;
  featuresRelated?: MapFeaturesRelated | undefined;
  selectedLocations?: readonly Readonly<{ _id: string }>[] | undefined;
  onLocationSelect: (place: Readonly<{ locationId: string; mapId?: string | undefined }>) => void;
  /** Shows the button that opens the search on narrow screens. */
  showToggle?: boolean | undefined;
  placeholder?: string | undefined;
  onBlur?: (() => void) | undefined;
}>;

type Option = Readonly<{
  id: string;
  /**
   * The feature's own map, or the bar's mapId where the feature names none.
   */
  mapId: string | undefined;
  name: string;
  icon: string;
  rest: string;
  /**
   * Folded name followed by the related names. Since the name comes first, a startsWith test on
   * this text favours a match in the name.
   */
  searched: string;
}>;

/**
 * Yields one option for each location that has a feature. A location without one is left out, as
 * there is no spot on a map to go to.
 */
function toOptions({
  locations = [],
  features = [],
  featuresRelated = {},
  ...props
}: SearchBarProps): Option[] {
  const options = locations.flatMap(({ _id, name }) => {
    // The first feature of a location decides its icon, its map and what is related to it; further
    // ones are not looked at.
    const feature = features.find(({ locationId }) => locationId === _id);
    if (!feature) return [];
    const { organizations = [], meetings = [] } = featuresRelated[feature._id ?? ""] ?? {};
    // Related entries without a name become empty arrays, which flatMap drops, so no stray commas
    // appear.
    const rest = [...organizations, ...meetings].flatMap((related) => related.name || []).join(", ");
    const { type, mapId = props.mapId } = feature;
    return { id: _id, mapId, name, icon: FEATURE_ICON[type], rest, searched: foldedText(`${name} ${rest}`) };
  });
  return sortBy(options, "searched");
}

/** Finds a place of the maps by its own name, or by who and what is there. */
export function SearchBar(props: SearchBarProps) {
  const { selectedLocations = [], onLocationSelect, showToggle = false, onBlur } = props;
  const { placeholder = "Find a room, an exhibitor or a session" } = props;
  const rootRef = useRef<HTMLDivElement>(null);
  const [text, setText] = useState("");
  const [isOpen, setIsOpen] = useState(false);
  // Used by the Hide button and for clicks outside. Choosing a place or pressing Escape closes the
  // list without calling onBlur.
  const close = useCallback((): void => {
    setIsOpen(false);
    onBlur?.();
  }, [onBlur]);
  useClickOutside(rootRef, isOpen, close);

  // Folded the same way as the searched text; otherwise the two could not be compared.
  const typed = foldedText(text).trim();
  // An empty field gives one empty word, which every text includes, so all options are listed.
  const words = typed.split(/\s+/);
  // Each word must occur somewhere, in any order: "2 booth" still finds "Booth 2", though it does
  // not count as a beginning in the next sort. That sort is stable and puts false before true, so
  // alphabetical order holds within both groups.
  const found = toOptions(props).filter(({ searched }) => words.every((word) => searched.includes(word)));
  // Whoever types "Booth 2" and presses Enter does not want to go to booth 12.
  const options = sortBy(found, ({ searched }) => !searched.startsWith(typed));
  const choose = ({ id, mapId, name }: Option): void => {
    setText(name);
    setIsOpen(false);
    onLocationSelect({ locationId: id, mapId });
  };
  return (
    <div ref={rootRef} className={clsx("map-search", isOpen && "m-open")} role="search">
      {showToggle && (
        <button
          type="button"
          className="global-search_toggle"
          aria-label="Toggle search"
          aria-expanded={isOpen}
          onClick={() => setIsOpen(!isOpen)}
        >
          <Icon name="far fa-search" />
        </button>
      )}
      <input
        type="search"
        className="input map-search_input"
        placeholder={placeholder}
        aria-label={placeholder}
        autoComplete="off"
        value={text}
        onChange={({ currentTarget }) => {
          setText(currentTarget.value);
          setIsOpen(true);
        }}
        onFocus={() => setIsOpen(true)}
        onKeyDown={({ key }) => {
          // Undefined when nothing matches, and Enter then does nothing.
          const [first] = options;
          if (key === "Enter" && first) choose(first);
          if (key === "Escape") setIsOpen(false);
        }}
      />
      <div className={clsx("global-search_preview", !isOpen && "m-closed")}>
        <ul className="map-search-results">
          {options.map((option) => (
            <li
              key={option.id}
              {...BUTTON_ROLE}
              className={clsx(
                "map-search-results-item",
                selectedLocations.some(({ _id }) => _id === option.id) && "m-selected",
              )}
              onClick={() => choose(option)}
            >
              <span className="map-search-results-icon">
                <Icon name={`fal fa-${option.icon}`} />
              </span>
              <span className="map-search-results-location" data-cy="map-search-results-location">
                {option.name}
              </span>
              <span className="map-search-results-rest" data-cy="map-search-results-rest">
                {option.rest}
              </span>
            </li>
          ))}
          {options.length === 0 && <li className="map-search-results-none">No place of this name</li>}
        </ul>
        <div className="sfs_actions map-search-actions">
          <button type="button" className="sfs_hide" onClick={close}>
            Hide <Icon name="fas fa-chevron-right" />
          </button>
        </div>
      </div>
    </div>
  );
}

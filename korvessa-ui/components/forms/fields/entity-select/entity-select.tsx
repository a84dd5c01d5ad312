import { AdvancedSelect } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import type { AdvancedSelectProps } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import type { SelectEntry, SelectKey } from "korvessa-ui/components/forms/fields/advanced-select/options";
import { SelectNotFoundWizard } from "korvessa-ui/components/shared/form/select-not-found-wizard";
import { textOf } from "korvessa-utilities/common/operation";
import { debounce, sortBy } from "korvessa-vendor/lodash";
import { useEffect, useMemo, useRef } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

/** How long typing must pause before the search begins. */
const PAUSE = 200;

export type EntitySelectProps<Entity> = Omit<
  AdvancedSelectProps,
  "options" | "optionFilterProp" | "filterOption" | "onSearch"
> &
  Readonly<{
    /** The records to offer. */
    foundEntities?: readonly (Entity | null | undefined)[] | undefined;
    /** The entry of a record; nothing leaves it out. */
    mapOptions?: ((entity: Entity) => SelectEntry | null | undefined) | undefined;
    /** The property of the entries that is shown, sorted by and searched. */
    optionLabelProp?: string | undefined;
    /** These records stand first. */
    selectedIds?: readonly string[] | undefined;
    onSelectSearch?: ((query: string) => void) | undefined;
    onSelectAddIds?: ((id: string) => void) | undefined;
    onResetSearch?: (() => void) | undefined;
    onFilterOption?: ((typed: string, option: unknown) => boolean) | undefined;
    lastSearchQuery?: string | undefined;
    /** Makes a record of the text that found nothing; where it is given, the select offers that. */
    buildHandleAddNew?: ComponentProps<typeof SelectNotFoundWizard>["buildHandleAddNew"] | undefined;
  }>;

const toEntry = (entity: unknown): SelectEntry | undefined => {
  const key = textOf(entity, "_id") ?? textOf(entity, "key");
  return key === undefined ? undefined : { key, text: textOf(entity, "name") };
};

/** 0 for what is chosen, 1 for other records, 2 for entries that are none. */
const groupOf = (entity: unknown, selectedIds: readonly string[]): number => {
  const id = textOf(entity, "_id");
  return id === undefined ? 2 : selectedIds.includes(id) ? 0 : 1;
};

/** A select of records that are searched for on the server. What is chosen stays on offer through every search. */
export function EntitySelectComponent<Entity>({
  foundEntities = [],
  mapOptions = toEntry,
  optionLabelProp = "text",
  selectedIds = [],
  onSelect,
  onSelectSearch,
  onSelectAddIds,
  onResetSearch,
  onFilterOption,
  lastSearchQuery = "",
  buildHandleAddNew,
  ...rest
}: EntitySelectProps<Entity>) {
  const searchRef = useRef(onSelectSearch);
  useEffect(() => {
    searchRef.current = onSelectSearch;
  });
  const search = useMemo(() => debounce((typed: string) => searchRef.current?.(typed), PAUSE), []);
  useEffect(() => () => search.cancel(), [search]);

  const offers = foundEntities.flatMap((entity) => {
    const entry = entity && mapOptions(entity);
    if (!entry) return [];
    return {
      entry,
      group: groupOf(entity, selectedIds),
      text: textOf(entry, optionLabelProp)?.toLowerCase() ?? "",
    };
  });
  const select = (key: SelectKey): void => {
    onSelect?.(key);
    onSelectAddIds?.(String(key));
  };
  return (
    <AdvancedSelect
      {...rest}
      options={sortBy(offers, ["group", "text"]).map(({ entry }) => entry)}
      showSearch
      optionFilterProp={optionLabelProp}
      filterOption={onFilterOption}
      onFocus={onResetSearch}
      onSearch={search}
      onSelect={select}
      notFoundContent={
        buildHandleAddNew ? (
          <SelectNotFoundWizard lastSearchQuery={lastSearchQuery} buildHandleAddNew={buildHandleAddNew} />
        ) : (
          rest.notFoundContent
        )
      }
    />
  );
}

import { withReduxSelectSearch } from "korvessa-ui/composers/redux-select-search/redux-select-search";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { StoreState } from "korvessa-ui/store-state";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import type { CollectionName } from "korvessa-utilities/constants/collections-names";
import { getDisplayName } from "korvessa-vendor/composers";
import { omit, pick, uniqBy } from "korvessa-vendor/lodash";
import { useMemo } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

type Props = Readonly<Record<string, unknown>>;

type SearchOptions = Readonly<{
  propName: "results";
  setIsLoading: false;
  getDefaultTerms: (props: object) => object;
  additionalPropsToWatch: readonly string[];
}>;

/** The containers come as their factories, since the names of the properties are this composer's own matter. */
const FIRST_PAGE = { limit: 20, skip: 0 } as const;
const SEARCH_TERMS = ["_searchCache", "name", "searchBy", "limit", "skip"];

type Options<Offered extends CollectionName, Searched extends CollectionName> = Readonly<{
  byIds: (
    options: Readonly<{ propName: "kept" }>,
  ) => () => Composer<Readonly<{ kept?: RecordIn<Offered>[] }>>;
  bySearch: (options: SearchOptions) => () => Composer<Readonly<{ results?: RecordIn<Searched>[] }>>;
  /** The records that the select offers. */
  collection: Offered;
  /** Those among which it searches. */
  searchCollection: Searched;
  /** The id of the record that a result stands for. */
  idTransformer?: (result: RecordIn<Searched>) => string | undefined;
  /** Results without these fields are left out. */
  excludeBlank?: readonly string[];
}>;

type Needed = Readonly<{
  name: string;
  communityId?: string | null | undefined;
  /** What is chosen. */
  value?: unknown;
  selectedIds?: readonly string[];
  optionLabelProp?: string;
  excludeCurrentPerson?: boolean;
}>;

type Added<Entity> = Readonly<{
  /** The records to offer: those that are chosen, and those that were found. */
  foundEntities: readonly Entity[];
  lastSearchQuery: string | undefined;
  onSelectSearch: (query: string) => void;
  onSelectAddIds: (ids: string | readonly string[]) => void;
  onResetSearch: () => void;
  onFilterOption: (typed: string, option: unknown) => boolean;
}>;

const textsIn = (...values: readonly unknown[]): string[] =>
  values.flat().filter((value): value is string => typeof value === "string" && value !== "");

/** The same list as long as it holds the same ids. */
const useIds = (ids: readonly string[]): readonly string[] => {
  const text = [...new Set(ids)].join(" ");
  return useMemo(() => (text ? text.split(" ") : []), [text]);
};

/** Adds what the select keeps in the store of its search. */
const withSearch = adds("withSearch", (props: Props) => {
  const search = memberOf(props, textOf(props, "name") ?? "");
  return { search, lastSearchQuery: textOf(search, "lastSearchQuery") };
});

const withCurrentPersonId = withReduxConnect(({ auth }: StoreState) => ({
  currentPersonId: auth.get("personId"),
}));

/** The view gets none of what the steps have told each other. */
const withoutSteps = (View: ComponentType<Props>): ComponentType<Props> => {
  const Select = (props: Props) => (
    <View
      {...omit(props, [
        ...["search", "results", "ids", "kept", "isLoading", "filterId", "currentPersonId", "dispatch"],
        ...["initialize", "destroy", "addIds", "entry", "isConnected", textOf(props, "name") ?? ""],
      ])}
    />
  );
  Select.displayName = `searchable(${getDisplayName(View)})`;
  return Select;
};

/**
 * Lets a select offer the records that are chosen and those that are found by what is typed. What is searched for is
 * in the store, under the select's `name`.
 */
export function searchable<Offered extends CollectionName, Searched extends CollectionName>(
  options: Options<Offered, Searched>,
): Composer<Added<RecordIn<Offered>>, Needed>;
export function searchable({
  byIds,
  bySearch,
  collection,
  searchCollection,
  idTransformer = (result) => textOf(result, "_id"),
  excludeBlank = [],
}: Options<CollectionName, CollectionName>) {
  /** Then what was found need not be fetched by its ids. */
  const offersResults = collection === searchCollection;
  const idsOf = ({ results }: Props): string[] =>
    Array.isArray(results) ? textsIn(results.map(idTransformer)) : [];

  const withIds = adds("withIds", (props: Props) => {
    const { value, selectedIds, search, excludeCurrentPerson, currentPersonId } = props;
    const chosen = textsIn(value, selectedIds, memberOf(search, "ids"));
    const found = offersResults ? [] : idsOf(props);
    return {
      ids: useIds([...chosen, ...found.filter((id) => !excludeCurrentPerson || id !== currentPersonId)]),
    };
  });
  const withFoundEntities = adds("withFoundEntities", ({ kept, results }: Props) => {
    const lists = offersResults ? [kept, results] : [kept];
    return { foundEntities: uniqBy(lists.flat().filter(Boolean), "_id") };
  });

  return compose(
    withReduxSelectSearch,
    withCurrentPersonId,
    withSearch,
    bySearch({
      propName: "results",
      setIsLoading: false,
      getDefaultTerms: (props) => ({
        ...FIRST_PAGE,
        ...pick(memberOf(props, "search"), SEARCH_TERMS),
        ...(excludeBlank.length > 0 && { excludeBlank }),
      }),
      additionalPropsToWatch: ["search"],
    })(),
    withIds,
    byIds({ propName: "kept" })(),
    withFoundEntities,
    withoutSteps,
  );
}

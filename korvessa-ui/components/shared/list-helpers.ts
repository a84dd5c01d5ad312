import { getCollection } from "korvessa-platform/collection/registry";
import type { TableDefaults } from "korvessa-ui/composers/redux-table/actions";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { GROUP_SORT_TYPES } from "korvessa-utilities/constants/organizations";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { omitBy } from "korvessa-vendor/lodash";

/** Groups are only complete when the whole list is there. */
const ALL = 10_000;

const PAGE = 20;

export type SavedFilter = Partial<Pick<RecordIn<"filters">, "searchBy" | "sortBy" | "limit" | "disjunctive">>;

/** A saved filter as lists and addresses take it. What it leaves open is left out. */
export function toTableTerms({ searchBy: terms, sortBy, limit, disjunctive }: SavedFilter): TableDefaults {
  const searchBy = disjunctive ? terms?.map((term) => ({ ...term, disjunctive })) : terms;
  const { ASCENDING, DESCENDING } = SORT_ORDER;
  const sorts = sortBy?.map(({ field, order }) => ({
    field,
    order: order === ASCENDING ? ASCENDING : DESCENDING,
  }));
  return omitBy({ searchBy, sortBy: sorts, limit }, (value) => value === undefined);
}

type ListWidget = Readonly<{
  widgetConfigId?: string | null | undefined;
  widgetConfig?: Readonly<{ groupSortType?: string | null | undefined }> | null | undefined;
}>;

/** How a list widget begins: with the filter that its administrators have saved for it, else with its latest records. */
export function getListReduxTableDefaults(
  { widgetConfigId, widgetConfig }: ListWidget,
  overrides: TableDefaults = {},
): TableDefaults {
  const isGrouped = widgetConfig?.groupSortType === GROUP_SORT_TYPES.BY_TYPE.value;
  const defaults = {
    sortBy: [{ field: "updatedAt", order: 1 }],
    limit: isGrouped ? ALL : PAGE,
    ...overrides,
  } as const;
  if (!widgetConfigId) return defaults;
  const [filter] = getCollection(COLLECTIONS_NAMES.FILTERS).findByWidgetConfigId(widgetConfigId).fetch();
  return { ...defaults, ...(filter && toTableTerms(filter)) };
}

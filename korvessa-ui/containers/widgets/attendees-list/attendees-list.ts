/*
 * Builds the list of people from a chain of composers around one view. The saved filter gives the
 * starting terms, a table state kept per widget holds what the reader changes, and the counts and
 * profiles are fetched from the result. Paging and the letter skipper come last, since they work
 * on the records found. Each step reads props that earlier ones have added, so the order is part
 * of how the list works.
 */
import { paginableConfigForProfilesList } from "korvessa-ui/components/paginable/helpers";
import { toTableTerms } from "korvessa-ui/components/shared/list-helpers";
import letterSkipperAware from "korvessa-ui/components/shared/quick-skipper/letters/quick-skipper-aware";
import quickSkippableTable from "korvessa-ui/components/shared/tables/quick-skippable/quick-skippable";
import searchable from "korvessa-ui/components/shared/tables/searchable";
import { listInAddress } from "korvessa-ui/components/shared/tables/url-encodable/list-in-address";
import AttendeesListWidget from "korvessa-ui/components/widgets/attendees-list/attendees-list";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import reduxTable from "korvessa-ui/composers/redux-table";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import countsBySearchData from "korvessa-ui/containers/helpers/counts/by-search-data";
import attributesData from "korvessa-ui/containers/helpers/profiles/attributes/attributes-labels-labelsets-by-collection-name";
import profilesBySearch from "korvessa-ui/containers/helpers/profiles/by-search-data";
import { withExtraAttributes } from "korvessa-ui/containers/shared/lists/extra-attributes";
import { knownCounts } from "korvessa-ui/containers/widgets/shared/known-counts";
import { notBeyondEnd } from "korvessa-ui/containers/widgets/shared/not-beyond-end";
import { whenFound } from "korvessa-ui/containers/widgets/shared/when-found";
import { withListScope } from "korvessa-ui/containers/widgets/shared/with-list-scope";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { DEFAULT_SORTS, FILTER_TARGETS } from "korvessa-utilities/constants/filter-targets";
import { omit } from "korvessa-vendor/lodash";

const { PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** So many cards fill a wide screen twice. */
const PAGE = 60;

/**
 * The filter is optional: a widget without one starts from the page size and the default sorting
 * alone.
 */
type Saved = Readonly<{ widgetConfigId: string; widgetConfigFilter?: RecordIn<"filters"> | undefined }>;

/** The saved filter says how the list is sorted, unless its reader does. Whom it shows nobody can change. */
const getDefaults = ({ widgetConfigFilter: filter }: Saved) => {
  // The saved search terms are left out of the defaults, because defaults are what a reader may
  // replace.
  const { sortBy = [], ...saved } = filter ? omit(toTableTerms(filter), "searchBy") : {};
  // A limit in the saved filter wins over `PAGE`, as it is spread later. `sortBy` is taken out and
  // set last, so an empty saved list falls back to the default sorting instead of leaving the
  // people unsorted.
  return { limit: PAGE, ...saved, sortBy: sortBy.length > 0 ? sortBy : DEFAULT_SORTS[FILTER_TARGETS.PEOPLE] };
};

/**
 * `attributesData` has to precede the step that reads `attributes`. The table's name contains the
 * widget's id, so two lists keep separate states. Counts and profiles both get `withinSearchBy`,
 * so that the number shown and the people listed obey the same limits.
 */
export default compose(
  widget("AttendeesList", { shouldGetFilter: true }),
  withListScope(),
  attributesData({ collectionName: PEOPLE_PROFILES }),
  adds(
    "withProfileAttributes",
    ({ attributes }: Readonly<{ attributes: RecordIn<"profiles-attributes">[] }>) => ({
      profileAttributes: withExtraAttributes(attributes, PEOPLE_PROFILES),
    }),
  ),
  reduxTable({ getName: ({ widgetConfigId }: Saved) => `attendeesList-${widgetConfigId}`, getDefaults }),
  listInAddress(),
  searchable(),
  countsBySearchData({ collection: PEOPLE_PROFILES, filterProps: ["withinSearchBy"] }),
  knownCounts,
  quickSkippableTable(),
  profilesBySearch()({ filterProps: ["withinSearchBy"] }),
  whenFound<RecordIn<"people-profiles">>(),
  notBeyondEnd,
  letterSkipperAware(),
  paginable(paginableConfigForProfilesList),
)(AttendeesListWidget);

/*
 * Builds the list of organisations, with columns from the profile attributes, a search, a letter
 * skipper and paging. The widget and its scope come first, then the attributes and the table's
 * state, which the address and the search build on. Counts are made before the organisations are
 * fetched, and both take `withinSearchBy`, so that the total and the rows keep to the same limits.
 * The steps after the fetch work on what was found, and paging is the last before the view.
 */
import { paginableConfigForAlphabeticList } from "korvessa-ui/components/paginable/helpers";
import { getListReduxTableDefaults } from "korvessa-ui/components/shared/list-helpers";
import letterSkipperAware from "korvessa-ui/components/shared/quick-skipper/letters/quick-skipper-aware";
import quickSkippableTable from "korvessa-ui/components/shared/tables/quick-skippable/quick-skippable";
import searchable from "korvessa-ui/components/shared/tables/searchable";
import { listInAddress } from "korvessa-ui/components/shared/tables/url-encodable/list-in-address";
import OrganizationsListWidget from "korvessa-ui/components/widgets/organizations-list/organizations-list";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import reduxTable from "korvessa-ui/composers/redux-table";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import countsBySearchData from "korvessa-ui/containers/helpers/counts/by-search-data";
import { organizationsBySearch } from "korvessa-ui/containers/helpers/organizations/profiles/by-search-data";
import attributesData from "korvessa-ui/containers/helpers/profiles/attributes/attributes-labels-labelsets-by-collection-name";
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

const { ORGANIZATIONS_PROFILES } = COLLECTIONS_NAMES;

type Widget = Readonly<{ widgetConfigId: string; widgetConfig: WidgetConfigOf<"OrganizationsList"> }>;

/** The saved filter says how the list is sorted, unless its reader does. Whom it shows nobody can change. */
const getDefaults = (list: Widget) =>
  omit(getListReduxTableDefaults(list, { sortBy: DEFAULT_SORTS[FILTER_TARGETS.ORGANIZATIONS] }), "searchBy");

/**
 * `attributesData` has to stand before `withListAttributes`, which reads its `attributes` and
 * hands them on with the extra ones as `profileAttributes`. The table's defaults lack `searchBy`:
 * from a saved filter with both `sortBy` and `searchBy`, only the sort gets into the state that a
 * reader can change. `withinSearchBy` is named twice below, for the counts and for the search, and
 * a change to one belongs in the other.
 */
export default compose(
  widget("Organizations", { shouldGetFilter: true }),
  withListScope(),
  attributesData({ collectionName: ORGANIZATIONS_PROFILES }),
  adds(
    "withListAttributes",
    ({ attributes }: Readonly<{ attributes: RecordIn<"profiles-attributes">[] }>) => ({
      profileAttributes: withExtraAttributes(attributes, ORGANIZATIONS_PROFILES),
    }),
  ),
  reduxTable({
    // The gallery of organisations names its table with the same prefix, so the id alone tells
    // them apart. A list and a gallery with one id would share a name.
    getName: ({ widgetConfigId }: Widget) => `organizationsGalleryWidgetTable-${widgetConfigId}`,
    getDefaults,
  }),
  listInAddress(),
  searchable(),
  countsBySearchData({ collection: ORGANIZATIONS_PROFILES, filterProps: ["withinSearchBy"] }),
  knownCounts,
  quickSkippableTable(),
  organizationsBySearch({ unsubscribeOnChangeFilter: false })({ filterProps: ["withinSearchBy"] }),
  whenFound<RecordIn<"organizations-profiles">>(),
  notBeyondEnd,
  letterSkipperAware(),
  paginable(paginableConfigForAlphabeticList()),
)(OrganizationsListWidget);

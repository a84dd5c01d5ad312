/*
 * Builds the gallery of organisations from its widget's configuration, through search, table
 * state, counts and records to paging. The counts hand on their total as `profilesCount` and the
 * paging reads it under that name, so the two settings have to change together. The widget's id
 * runs through it as the key of the table's state and of the paging's filter.
 */
import { paginableConfigForProfilesList } from "korvessa-ui/components/paginable/helpers";
import { getListReduxTableDefaults } from "korvessa-ui/components/shared/list-helpers";
import searchable from "korvessa-ui/components/shared/tables/searchable";
import { OrganizationsGalleryWidget } from "korvessa-ui/components/widgets/organizations-gallery";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { PAGINABLE_MODE } from "korvessa-ui/composers/paginable/constants";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import reduxTable from "korvessa-ui/composers/redux-table";
import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";
import countsBySearchData from "korvessa-ui/containers/helpers/counts/by-search-data";
import { organizationsBySearch } from "korvessa-ui/containers/helpers/organizations/profiles/by-search-data";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isApp } from "korvessa-utilities/lib/app/is-app";

type Widget = Readonly<{ widgetConfigId: string; widgetConfig: WidgetConfigOf<"OrganizationsGallery"> }>;

/** A gallery whose organisations are grouped by their type has them all at once. */
const getDefaults = ({ widgetConfigId, widgetConfig }: Widget) =>
  getListReduxTableDefaults({ widgetConfigId, widgetConfig });

/**
 * Counts are kept live only outside the app. In `paginable` the named options follow the spread,
 * so they win over the shared ones.
 */
export default compose(
  widget("Organizations", { shouldGetFilter: true }),
  searchable(),
  reduxTable({
    // The organisations list uses the same prefix, so only the id keeps their tables apart: "w1"
    // gives `organizationsGalleryWidgetTable-w1`.
    getName: ({ widgetConfigId }: Widget) => `organizationsGalleryWidgetTable-${widgetConfigId}`,
    getDefaults,
  }),
  countsBySearchData({
    collection: COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES,
    totalPropName: "profilesCount",
    reactiveCounts: !isApp,
  }),
  organizationsBySearch({ unsubscribeOnChangeFilter: false })(),
  paginable({
    ...paginableConfigForProfilesList,
    totalPropName: "profilesCount",
    mode: PAGINABLE_MODE.FINITE,
    // The id of the widget does not change with what is searched for.
    getFilterId: ({ widgetConfigId }: Widget & Partial<Pick<TableHandlers, "onScan">>) => widgetConfigId,
  }),
)(OrganizationsGalleryWidget);

/*
 * Brings a gallery its search, its sorting, the number of people found and one page of them. The
 * table's state comes first, then the router, from whose path `withOwner` takes the meeting or
 * organisation. The count and the profiles both build their terms with `getDefaultTerms`, so the
 * total and the page speak of the same people. Paging comes last and reads that total as
 * `profilesCount`, a name that has to be the same in both steps.
 */
import { PeopleGallery as PeopleGalleryView } from "korvessa-ui/components/people/people-gallery";
import { paginableConfigForProfilesList } from "korvessa-ui/components/paginable/helpers";
import { getListReduxTableDefaults } from "korvessa-ui/components/shared/list-helpers";
import searchable from "korvessa-ui/components/shared/tables/searchable";
import { PAGINABLE_MODE } from "korvessa-ui/composers/paginable/constants";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import reduxTable from "korvessa-ui/composers/redux-table";
import type { TableHandlers } from "korvessa-ui/composers/redux-table/redux-table";
import scrollTarget from "korvessa-ui/composers/scroll-target/scroll-target";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import countsBySearchData from "korvessa-ui/containers/helpers/counts/by-search-data";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import profilesBySearch from "korvessa-ui/containers/helpers/profiles/by-search-data";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { branch } from "korvessa-vendor/composers";

type Gallery = Readonly<{
  /** Tells the galleries of a page apart. */
  contextId: string;
  widgetConfigId?: string | undefined;
}>;

/**
 * Read from the path. Both ids are absent on a page that belongs to neither.
 */
type Owner = Readonly<{ meetingId?: string | undefined; organizationId?: string | undefined }>;

/** From one page to the next the gallery stays, and shows other people. */
const OWNER = ["meetingId", "organizationId"] as const;

/** On the page of a meeting or an organisation its own people are shown. */
const getDefaultTerms = ({ meetingId, organizationId }: Owner): object => {
  // A meeting goes before an organisation if the path has both. With `meetingId` "m1" the terms
  // are `{ meetingId: "m1", isVisible: true }`; with neither id they are empty.
  if (meetingId) return { meetingId, isVisible: true };
  return organizationId ? { organizationId, isVisible: true } : {};
};

function withMeeting(): Composer<Readonly<{ meeting?: RecordIn<"meetings"> }>, Owner>;
function withMeeting() {
  // The meeting is looked up only where the path names one. Elsewhere the chain goes on without a
  // `meeting`.
  return branch(({ meetingId }: Owner) => Boolean(meetingId), meetingById());
}

/** Brings a gallery its people, a page at a time. */
export const peopleGalleryData = compose(
  searchable(),
  reduxTable({
    // Search, sorting and page are kept under this name, so two galleries need different ids to
    // move independently.
    getName: ({ contextId }: Gallery) => `peopleGalleryTable-${contextId}`,
    // People are sorted by last name, ascending, until something else is chosen.
    getDefaults: (props: Gallery) =>
      getListReduxTableDefaults(props, { sortBy: [{ field: "lastName", order: 1 }] }),
  }),
  withAppRouter(),
  adds("withOwner", ({ appRouter }: Readonly<{ appRouter: AppRouter }>): Owner => {
    // Just these two are passed on, so other parameters of the path do not end up among the
    // gallery's props.
    const { meetingId, organizationId } = appRouter.getPathParams();
    return { meetingId, organizationId };
  }),
  withMeeting(),
  countsBySearchData({
    collection: COLLECTIONS_NAMES.PEOPLE_PROFILES,
    getDefaultTerms,
    totalPropName: "profilesCount",
    reactiveCounts: false,
    additionalPropsToWatch: OWNER,
  }),
  profilesBySearch({
    getDefaultTerms,
    unsubscribeOnChangeFilter: false,
    additionalPropsToWatch: OWNER,
  })(),
  scrollTarget({ getName: ({ contextId }: Gallery) => `people-gallery-${contextId}` }),
  paginable({
    ...paginableConfigForProfilesList,
    totalPropName: "profilesCount",
    mode: PAGINABLE_MODE.FINITE,
    // The same `contextId` names the table, the scroll target and this filter, so the three stay
    // together for each gallery.
    getFilterId: ({ contextId }: Gallery & Partial<Pick<TableHandlers, "onScan">>) => contextId,
  }),
);

/** The gallery of one widget. */
export const PeopleGallery = peopleGalleryData(PeopleGalleryView);

export default PeopleGallery;

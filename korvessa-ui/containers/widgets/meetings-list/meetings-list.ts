import { presentSession } from "korvessa-ui/components/meetings/present-session";
import { currentTimeSkippable } from "korvessa-ui/components/shared/tables/current-time-skippable";
import searchable from "korvessa-ui/components/shared/tables/searchable";
import { listInAddress } from "korvessa-ui/components/shared/tables/url-encodable/list-in-address";
import { toTableTerms } from "korvessa-ui/components/shared/list-helpers";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import reduxTable from "korvessa-ui/composers/redux-table";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import countsBySearchData from "korvessa-ui/containers/helpers/counts/by-search-data";
import meetingsBySearch from "korvessa-ui/containers/helpers/meetings/by-search-data";
import { byCurrentCommunityData as calendarData } from "korvessa-ui/containers/helpers/meetings/calendars";
import { prepareData } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import attributesData from "korvessa-ui/containers/helpers/profiles/attributes/attributes-labels-labelsets-by-collection-name";
import { attributesByCollectionName } from "korvessa-ui/containers/helpers/profiles/attributes/by-collection-name";
import { AgendaList } from "korvessa-ui/containers/widgets/meetings-list/agenda-list";
import { withAgendaScope } from "korvessa-ui/containers/widgets/meetings-list/agenda-scope";
import { withAgendaView, withWholeAgenda } from "korvessa-ui/containers/widgets/meetings-list/agenda-view";
import { knownCounts } from "korvessa-ui/containers/widgets/shared/known-counts";
import { whenFound } from "korvessa-ui/containers/widgets/shared/when-found";
import { withListScope } from "korvessa-ui/containers/widgets/shared/with-list-scope";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { DEFAULT_SORTS, FILTER_TARGETS } from "korvessa-utilities/constants/filter-targets";
import { omit } from "korvessa-vendor/lodash";

const { MEETINGS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** The sessions of half a day. */
const PAGE = 40;

type Saved = Readonly<{ widgetConfigId: string; widgetConfigFilter?: RecordIn<"filters"> | undefined }>;

/** The saved filter says how the agenda is sorted, unless its reader does. What it shows nobody can change. */
const getDefaults = ({ widgetConfigFilter: filter }: Saved) => {
  const { sortBy = [], ...saved } = filter ? omit(toTableTerms(filter), "searchBy") : {};
  return {
    limit: PAGE,
    ...saved,
    sortBy: sortBy.length > 0 ? sortBy : DEFAULT_SORTS[FILTER_TARGETS.MEETINGS],
  };
};

/** Terms of the agenda's own: the saved filter's, and on "My Agenda" whose it is. */
const SCOPE = ["withinSearchBy", "includeIds", "ignoreIsPrivate", "withChildren"] as const;

export default compose(
  widget("MeetingsList", { shouldGetFilter: true }),
  currentPersonAware(),
  withListScope(),
  calendarData(),
  // The cards name speakers with the event's own fields for people. Those of meetings take the property after them.
  attributesByCollectionName({ collectionName: PEOPLE_PROFILES }),
  attributesData({ collectionName: MEETINGS }),
  withAgendaScope,
  withAgendaView,
  reduxTable({ getName: ({ widgetConfigId }: Saved) => `meetingsList-${widgetConfigId}`, getDefaults }),
  listInAddress(),
  searchable(),
  countsBySearchData({ collection: MEETINGS, filterProps: SCOPE }),
  knownCounts,
  currentTimeSkippable({ getTarget: (_props, now) => presentSession(now) }),
  withWholeAgenda,
  // Who leaves a session on "My Agenda" goes on in the same list.
  meetingsBySearch({ termsOfSameList: ["includeIds"] })({ filterProps: SCOPE }),
  whenFound<RecordIn<"meetings">, "meetings">("meetings"),
  prepareData,
)(AgendaList);

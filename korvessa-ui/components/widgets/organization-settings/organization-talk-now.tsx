/*
 * Shows an organisation's call log, with a toggle for taking calls and a download of the list. The
 * composers at the end build the query step by step: community, table state, sorting and search
 * come first, then a term for the organisation is appended to the search, and the count is taken
 * with that result. The count, the list and the export thus work from the same search terms.
 */
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { TalkNowList } from "korvessa-ui/components/organizations/talk-now/list";
import { searchableTable, sortableTable } from "korvessa-ui/components/shared/tables";
import { TalkNowActiveToggle } from "korvessa-ui/components/talk-now/active-toggle";
import { communityAware } from "korvessa-ui/composers/community-aware";
import reduxTable from "korvessa-ui/composers/redux-table";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import countsBySearchData from "korvessa-ui/containers/helpers/counts/by-search-data";
import { callExport } from "korvessa-ui/containers/shared/lists/call-export";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import type { AppDispatch } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { memberProfile } from "korvessa-ui/util/member-profile";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { EXPORT_TYPES } from "korvessa-utilities/constants/export";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { COMPARATOR_OPERATOR } from "korvessa-utilities/constants/list-filter";
import { useDispatch } from "korvessa-vendor/react-redux";

/**
 * The caller's organizationId is not read by CallLog; it reaches the log as a term within
 * searchBy.
 */
type Props = Readonly<{
  organizationId: string;
  communityId: string;
  styleName: StyleName;
  talkNowCallCount: number;
  onSort: (sortBy: readonly Readonly<{ field: string }>[]) => void;
  sortBy: readonly Sort[];
  searchBy: readonly SearchTerm[];
}>;

/** Who has called the booth, and what became of it. */
function CallLog({ communityId, styleName, talkNowCallCount, onSort, sortBy, searchBy }: Props) {
  const dispatch = useDispatch<AppDispatch>();
  const { profile } = useCurrentUser();
  // Takes the same searchBy and sortBy as the list below, so the file follows the reader's current
  // search and order. No limit is passed along with them.
  const download = (): void =>
    callExport({
      dispatch,
      exportType: EXPORT_TYPES.TALK_NOW.value,
      terms: { communityId, searchBy, sortBy },
    });
  // The download button needs a count above zero, so an empty log, or a search that matches no
  // calls, offers no export.
  return (
    <div {...styleName("orgsTalkNow")}>
      <p className="app-help-text">
        Calls reach those of you who are ticked for them under Profile, while they are available here.
      </p>
      <TalkNowActiveToggle profile={memberProfile(profile)} />
      <div {...styleName("orgsTalkNow_header")}>
        <h3 className="l-mb-0">Call Log</h3>
        {talkNowCallCount > 0 && (
          <Button {...styleName("button", "m-outline")} isAppButton type="button" onClick={download}>
            Download .csv
          </Button>
        )}
      </div>
      <div className="data-table flex-table-wrapper">
        <TalkNowList {...{ styleName, onSort, communityId, searchBy, sortBy }} />
      </div>
    </div>
  );
}

/**
 * The order until the reader picks another; -1 sorts createdAt descending.
 */
const NEWEST_FIRST = [{ field: "createdAt", order: -1 }] as const;

/**
 * searchBy may be missing before anything is searched; the default of an empty list below keeps
 * the spread from throwing.
 */
type Given = Pick<Props, "organizationId"> & Readonly<{ searchBy?: readonly SearchTerm[] }>;

/**
 * The order of the steps matters. The organisation's term must come after searchableTable, whose
 * searchBy it extends, and before countsBySearchData, which would otherwise count calls of other
 * organisations too. With one search term from the reader, the list, count and export receive two.
 */
export const OrganizationTalkNowCallLog = compose(
  communityAware({ callerName: "OrganizationTalkNowCallLog" }),
  reduxTable({
    name: "organizationTalkNowTable",
    defaults: { limit: 20, sortBy: NEWEST_FIRST },
    destroyOnUnmount: true,
  }),
  sortableTable(),
  searchableTable(),
  adds("withOrganizationTerm", ({ organizationId, searchBy = [] }: Given) => ({
    searchBy: [
      ...searchBy,
      {
        value: organizationId,
        field: "organizationId",
        fieldKey: "organizationId",
        comparator: COMPARATOR_OPERATOR.EQUALS,
      },
    ],
  })),
  countsBySearchData({
    collection: COLLECTIONS_NAMES.ORGANIZATIONS_TALK_NOW,
    totalPropName: "talkNowCallCount",
    reactiveCounts: false,
  }),
)(CallLog);

export default OrganizationTalkNowCallLog;

/*
 * Joins the header, the list and the details of the open lead. The chosen list, the search text
 * and the limit are state here and become the terms of the query; the counts use the same common
 * terms, so numbers and rows speak of the same leads. Which lead is open comes from outside as
 * leadId, and openLead asks for a change. The details load their lead by id, apart from the rows,
 * and the hooks at the end of the setup look after focus and scroll position.
 */
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { Icon } from "korvessa-ui/components/shared/icon";
import { useRoomBelow } from "korvessa-ui/components/shared/lists/use-room-below";
import { Loading } from "korvessa-ui/components/shared/loading";
import { LeadsTableHeader } from "korvessa-ui/components/widgets/organization-settings/leads/app/leads-table/leads-table-header";
import {
  FILTER_OPTIONS,
  getFilterOptionsCountsByValue,
  getPersonFilter,
  useLeadsCounts,
} from "korvessa-ui/components/widgets/organization-settings/leads/app/leads-table/utils";
import { useLeadAndRelated } from "korvessa-ui/components/widgets/organization-settings/leads/app/hooks/use-lead-and-related";
import { LeadsList } from "korvessa-ui/components/widgets/organization-settings/leads/app/leads-table/leads-list";
import { useOpenRow } from "korvessa-ui/components/widgets/organization-settings/leads/app/leads-table/use-open-row";
import { OrganizationLeadDetails } from "korvessa-ui/components/widgets/organization-settings/organization-lead-details";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { useBySearchData } from "korvessa-ui/hooks/use-by-search-data";
import { useFocusOnOpen } from "korvessa-ui/hooks/use-focus-on-open";
import { useReturnToIndex } from "korvessa-ui/hooks/use-return-to-index";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { AppDispatch } from "korvessa-ui/store-state";
import { SEARCH_ALL_FIELD } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { LEAD_TYPES } from "korvessa-utilities/constants/leads";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { clsx } from "korvessa-vendor/clsx";
import { debounce } from "korvessa-vendor/lodash";
import { useMemo, useState } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

/**
 * The rows at the start, and how many more "Show more" adds.
 */
const PAGE = 20;
/**
 * Milliseconds without a key before the typed text becomes the search.
 */
const WAIT = 300;

const NEWEST_FIRST = [{ field: "createdAt", order: -1 }];

type Props = Readonly<{
  organizationId: string;
  communityId: string;
  currentPersonId: string | null | undefined;
  /** Whose details are open. */
  leadId: string | undefined;
  /**
   * Null closes the details.
   */
  openLead: (leadId: string | null) => void;
  styleName: StyleName;
}>;

/** The leads of a booth in three lists, and beside them the one that is looked at. */
export function LeadsTable({
  organizationId,
  communityId,
  currentPersonId,
  leadId,
  openLead,
  styleName,
}: Props) {
  const dispatch = useDispatch<AppDispatch>();
  const [list, setList] = useState<number>(FILTER_OPTIONS.UNASSIGNED_LEADS.value);
  const [text, setText] = useState("");
  const [limit, setLimit] = useState(PAGE);
  // Made once, because the pending timer lives in the debounced function. With a new one at each
  // render, older timers would still fire, and flush on Enter could miss the one that is waiting.
  const search = useMemo(() => debounce(setText, WAIT), []);
  // Blanks alone are no search: three spaces become an empty text, and searchBy is then left out
  // of the terms.
  const value = text.trim();
  const searchBy = value ? [{ field: SEARCH_ALL_FIELD, fieldKey: SEARCH_ALL_FIELD, value }] : [];
  // What the rows and the three counts have in common. The staff condition is missing here because
  // it differs from list to list.
  const common = {
    communityId,
    organizationId,
    type: LEAD_TYPES.ACTIVE.value,
    noStaff: true,
    ...(searchBy.length > 0 && { searchBy }),
  };
  // The counts follow the search too: if it fits two unassigned leads, that option shows 2,
  // however many there are without it.
  const counts = useLeadsCounts({ ...common, currentPersonId });
  // Before the first answer there may be no data, and the defaults then give an empty list that is
  // not loading.
  const { dataFetched: leads = [], isLoading = false } = useBySearchData({
    collection: COLLECTIONS_NAMES.LEADS,
    subscriptionName: "leads#bySearch",
    getDefaultTerms: () => ({ ...common, sortBy: NEWEST_FIRST }),
    getFilterTerms: () => getPersonFilter(list, currentPersonId),
    // Showing more raises the limit and does not skip: 20, 40, 60 from the first row on, so the
    // rows above stay in the result.
    getPaginationTerms: () => ({ skip: 0, limit }),
  });
  // The list may not have it: after a reload, or when it belongs to another one.
  const isComing = useTracker(
    () => leadId !== undefined && subscribe("leads#byId", { id: leadId, communityId }).isLoading(),
    [leadId, communityId],
  );
  // Undefined when no lead is open and also while one is on its way. isComing tells the two apart,
  // for the loading sign or the invitation to choose.
  const { lead } = useLeadAndRelated({ leadId, communityId });
  // The count of the chosen list, against which LeadsList decides on "Show more". The fallback is
  // for a value without a list, which the select does not offer.
  const total = counts[getFilterOptionsCountsByValue(list) ?? "unassignedLeadsCounts"];
  const columnsRef = useRoomBelow<HTMLDivElement>();
  // The selector has to match the class that LeadRow gives its buttons.
  const detailsRef = useFocusOnOpen(leadId, ".lead-row");
  // In the order of the rows, since useOpenRow takes an index in this array for the place of a
  // row.
  const leadIds = leads.map(({ _id }) => _id);
  const { listRef, goBack } = useOpenRow(leadIds, leadId, detailsRef);
  const notePlace = useReturnToIndex(leadId !== undefined);

  // The class is set while the lead is still loading, so the loading sign already stands in the
  // layout of an open lead.
  return (
    <div className={clsx("leads-app", (lead || isComing) && "has-lead")}>
      <LeadsTableHeader
        {...{ counts, organizationId, communityId, dispatch, styleName }}
        assignedToFilterValue={list}
        setAssignedToFilterValue={(chosen) => {
          setList(chosen);
          // Another list begins with its first 20 rows; a limit of 60 reached in the last one
          // would otherwise carry over.
          setLimit(PAGE);
        }}
        onSearchChange={({ target }) => search(target.value)}
        onSearchKeyDown={({ key }) => key === "Enter" && search.flush()}
        onSearchClear={() => setText("")}
      />
      <div ref={columnsRef} className="leads-app_columns">
        <LeadsList
          {...{ leads, total, isLoading, leadId, listRef }}
          openLead={(id) => {
            // Where there is room for both the list stays as it is.
            if (detailsRef.current?.getClientRects().length === 0) notePlace();
            // Comes after the place is noted, while the list is still what the page shows.
            openLead(id);
          }}
          isSearched={value !== ""}
          onMore={() => setLimit(limit + PAGE)}
        />
        <div
          ref={detailsRef}
          className="leads-app_details"
          role="region"
          aria-label="Lead"
          tabIndex={-1}
          onKeyDown={({ key }) => key === "Escape" && goBack()}
        >
          {lead ? (
            <>
              <button
                type="button"
                className="button m-small m-tertiary leads-app_back"
                onClick={() => openLead(null)}
              >
                <Icon name="far fa-chevron-left" /> All leads
              </button>
              <OrganizationLeadDetails
                key={lead._id}
                lead={lead}
                organizationId={organizationId}
                setCurrentLeadId={openLead}
                styleName={styleName}
              />
            </>
          ) : isComing ? (
            <Loading />
          ) : (
            <EmptyState
              icon="far fa-hand-pointer"
              showTitle={false}
              text="Choose a lead to see their details."
            />
          )}
        </div>
      </div>
    </div>
  );
}

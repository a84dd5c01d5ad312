import { getCollection } from "korvessa-platform/collection/registry";
import { Portrait } from "korvessa-ui/components/person/portrait";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { Icon } from "korvessa-ui/components/shared/icon";
import { Loading } from "korvessa-ui/components/shared/loading";
import { LeadsTableHeader } from "korvessa-ui/components/widgets/organization-settings/leads/app/leads-table/leads-table-header";
import {
  FILTER_OPTIONS,
  getFilterOptionsCountsByValue,
  getFirstActiveInteraction,
  getPersonFilter,
  interactionOf,
  useLeadsCounts,
} from "korvessa-ui/components/widgets/organization-settings/leads/app/leads-table/utils";
import { useLeadAndRelated } from "korvessa-ui/components/widgets/organization-settings/leads/app/hooks/use-lead-and-related";
import { OrganizationLeadDetails } from "korvessa-ui/components/widgets/organization-settings/organization-lead-details";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useBySearchData } from "korvessa-ui/hooks/use-by-search-data";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import type { AppDispatch } from "korvessa-ui/store-state";
import { SEARCH_ALL_FIELD } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { LEAD_TYPES } from "korvessa-utilities/constants/leads";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { clsx } from "korvessa-vendor/clsx";
import { debounce } from "korvessa-vendor/lodash";
import { useMemo, useState } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

const PAGE = 20;
const WAIT = 300;

const NEWEST_FIRST = [{ field: "createdAt", order: -1 }];

type Lead = RecordIn<"leads">;

type RowProps = Readonly<{ lead: Lead; isOpen: boolean; onClick: () => void }>;

/** One lead of the list: who, and how they came. */
function LeadRow({ lead, isOpen, onClick }: RowProps) {
  const { personId, communityId, staffAssignedTo } = lead;
  const format = useDateTimeFormatter();
  const [profile, staff] = useTracker(() => {
    const find = (id: string | undefined) =>
      id
        ? getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ personId: id, communityId })
        : undefined;
    return [find(personId), find(staffAssignedTo)];
  }, [personId, communityId, staffAssignedTo]);
  const { type, createdAt } = getFirstActiveInteraction(lead.interactions);
  return (
    <li>
      <button
        type="button"
        className={clsx("lead-row", isOpen && "m-selected")}
        aria-pressed={isOpen}
        onClick={onClick}
      >
        <Portrait className="photo" person={profile ?? {}} photoUrl={profile?.photoUrl()} />
        <span className="lead-row_text">
          <strong className="name">{profile?.getFullName() ?? "Name not shown"}</strong>
          <span className="company">{[profile?.title, profile?.companyName].filter(Boolean).join(", ")}</span>
          {type && (
            <small>
              <Icon name={interactionOf(type)?.icon ?? "far fa-circle"} />{" "}
              {createdAt && format(createdAt, { showDate: true, showTime: true })}
              {staff && ` · ${staff.getFullName()}`}
            </small>
          )}
        </span>
      </button>
    </li>
  );
}

type Props = Readonly<{
  organizationId: string;
  communityId: string;
  currentPersonId: string | null | undefined;
  /** Whose details are open. */
  leadId: string | undefined;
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
  const search = useMemo(() => debounce(setText, WAIT), []);
  const value = text.trim();
  const searchBy = value ? [{ field: SEARCH_ALL_FIELD, fieldKey: SEARCH_ALL_FIELD, value }] : [];
  const common = {
    communityId,
    organizationId,
    type: LEAD_TYPES.ACTIVE.value,
    noStaff: true,
    ...(searchBy.length > 0 && { searchBy }),
  };
  const counts = useLeadsCounts({ ...common, currentPersonId });
  const { dataFetched: leads = [], isLoading } = useBySearchData({
    collection: COLLECTIONS_NAMES.LEADS,
    subscriptionName: "leads#bySearch",
    getDefaultTerms: () => ({ ...common, sortBy: NEWEST_FIRST }),
    getFilterTerms: () => getPersonFilter(list, currentPersonId),
    getPaginationTerms: () => ({ skip: 0, limit }),
  });
  // The list may not have it: after a reload, or when it belongs to another one.
  useTracker(() => {
    if (leadId) subscribe("leads#byId", { id: leadId, communityId });
  }, [leadId, communityId]);
  const { lead } = useLeadAndRelated({ leadId, communityId });
  const total = counts[getFilterOptionsCountsByValue(list) ?? "unassignedLeadsCounts"];

  return (
    <div className={clsx("leads-app", leadId && "has-lead")}>
      <LeadsTableHeader
        {...{ counts, organizationId, communityId, dispatch, styleName }}
        assignedToFilterValue={list}
        setAssignedToFilterValue={(chosen) => {
          setList(chosen);
          setLimit(PAGE);
        }}
        onSearchChange={({ target }) => search(target.value)}
        onSearchKeyDown={({ key }) => key === "Enter" && search.flush()}
        onSearchClear={() => setText("")}
      />
      <div className="leads-app_columns">
        <div className="leads-app_list">
          {leads.length > 0 && (
            <ul>
              {leads.map((one) => (
                <LeadRow
                  key={one._id}
                  lead={one}
                  isOpen={one._id === leadId}
                  onClick={() => openLead(one._id)}
                />
              ))}
            </ul>
          )}
          {leads.length === 0 && isLoading && <Loading />}
          {leads.length === 0 && !isLoading && (
            <EmptyState
              icon="far fa-address-card"
              title={value ? "Nobody was found" : "No leads here"}
              text={
                value
                  ? "Look in the other lists too, or try another name or company."
                  : "Scan badges at your booth, or wait for members to leave their card."
              }
            />
          )}
          {leads.length < total && leads.length > 0 && (
            <button type="button" className="button m-tertiary" onClick={() => setLimit(limit + PAGE)}>
              Show more
            </button>
          )}
        </div>
        <div className="leads-app_details">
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
                styleName={styleName}
              />
            </>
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

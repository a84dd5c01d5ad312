/*
 * Draws one list of leads as rows of buttons, or what stands in their place when there are none.
 * Leads, total and the open id come in as props, and clicks go back through openLead and onMore;
 * the list holds no state of its own. A row reads the profiles of the lead and of the assigned
 * staff, and takes its time and icon from the earliest active interaction.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { Portrait } from "korvessa-ui/components/person/portrait";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { Icon } from "korvessa-ui/components/shared/icon";
import { Loading } from "korvessa-ui/components/shared/loading";
import {
  getFirstActiveInteraction,
  interactionOf,
} from "korvessa-ui/components/widgets/organization-settings/leads/app/leads-table/utils";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NAME_NOT_SHOWN } from "korvessa-utilities/constants/people";
import { clsx } from "korvessa-vendor/clsx";
import { useContext } from "korvessa-vendor/react";
import type { RefObject } from "korvessa-vendor/react";

type Lead = RecordIn<"leads">;

type RowProps = Readonly<{ lead: Lead; isOpen: boolean; onClick: () => void }>;

/** One lead of the list: who, and how they came. */
function LeadRow({ lead, isOpen, onClick }: RowProps) {
  const { personId, communityId, staffAssignedTo } = lead;
  const format = useDateTimeFormatter();
  // One tracker reads both profiles and runs again when either changes. The result is taken apart
  // by position: the lead first, the staff second.
  const [profile, staff] = useTracker(() => {
    // An unassigned lead has no staff id. No query runs for it, and the row leaves the name out.
    const find = (id: string | undefined) =>
      id
        ? getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ personId: id, communityId })
        : undefined;
    return [find(personId), find(staffAssignedTo)];
  }, [personId, communityId, staffAssignedTo]);
  // Empty for a lead with, say, a visit and nothing active. Then type is undefined, and the whole
  // small line goes, the staff's name included.
  const { type, createdAt } = getFirstActiveInteraction(lead.interactions);
  // A row must keep to one button: useOpenRow finds a row by its position among the buttons of the
  // list, so a second one would shift the places after it. LeadsTable also refers to the class
  // "lead-row".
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
          <strong className="name">{profile?.getFullName() || NAME_NOT_SHOWN}</strong>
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

/** Devices keep no leads: a list without a connection does not say that there are none. */
export const LeadsAreAway = () => (
  <EmptyState
    icon="far fa-address-card"
    title="No connection"
    text="Your leads are shown here again when the connection is back."
  />
);

type Props = Readonly<{
  /**
   * Shown in the order given; whoever passes them sorts them.
   */
  leads: readonly Lead[];
  /** How many there are, shown or not. */
  total: number;
  /**
   * Matters just while there are no rows: those already shown stay during a later load.
   */
  isLoading: boolean;
  /**
   * Chooses the text of an empty list: nobody was found, or no leads are here.
   */
  isSearched: boolean;
  /** Whose details are open. */
  leadId: string | undefined;
  openLead: (leadId: string) => void;
  /**
   * Offered while fewer rows are shown than exist: with 20 of 45 the button is there, with 45 of
   * 45 it is gone.
   */
  onMore: () => void;
  /**
   * Null while the list is empty, because the element is drawn for at least one row.
   */
  listRef: RefObject<HTMLUListElement | null>;
}>;

/** One of a booth's lists of leads, the latest first. */
export function LeadsList({ leads, total, isLoading, isSearched, leadId, openLead, onMore, listRef }: Props) {
  // The context is read as true while there is a connection, whatever its name suggests.
  const isConnected = useContext(OfflineContext);
  return (
    <div className="leads-app_list">
      {leads.length > 0 && (
        <ul ref={listRef}>
          {leads.map((one) => (
            <LeadRow key={one._id} lead={one} isOpen={one._id === leadId} onClick={() => openLead(one._id)} />
          ))}
        </ul>
      )}
      {leads.length === 0 && isLoading && <Loading />}
      {leads.length === 0 && !isLoading && !isConnected && <LeadsAreAway />}
      {leads.length === 0 && !isLoading && isConnected && (
        <EmptyState
          icon="far fa-address-card"
          title={isSearched ? "Nobody was found" : "No leads here"}
          text={
            isSearched
              ? "Look in the other lists too, or try another name or company."
              : "Leads come when members leave their card, call your booth or are scanned there."
          }
        />
      )}
      {leads.length < total && leads.length > 0 && (
        <button type="button" className="button m-tertiary" onClick={onMore}>
          Show more
        </button>
      )}
    </div>
  );
}

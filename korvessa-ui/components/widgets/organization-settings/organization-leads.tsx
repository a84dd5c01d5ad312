/*
 * Lists the people who have looked at an organisation's page without seeking contact, in a table
 * that can be searched, sorted and loaded bit by bit. The main component chooses between a loading
 * sign, an offline notice, an empty notice and the table. The pagination wrapper supplies the
 * parts through which the body, the rows and the button at the end are drawn. Searches and sorts
 * go out through callbacks and come back as new props, and a click on a row passes the lead's id
 * to openLead. The header and the rows take their counter columns from one constant, which keeps
 * them aligned.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { PopoverWithFocusTrap } from "korvessa-ui/components/meetings/popover-with-focus-trap";
import { SearchInput } from "korvessa-ui/components/messages/search";
import { Portrait } from "korvessa-ui/components/person/portrait";
import { paginableConfigForLeadsList } from "korvessa-ui/components/paginable/helpers";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { Icon } from "korvessa-ui/components/shared/icon";
import { Loading } from "korvessa-ui/components/shared/loading";
import { TableHeaderColumn } from "korvessa-ui/components/shared/tables";
import { ButtonLoader } from "korvessa-ui/components/shared/tables/grouped/button-loader";
import { LeadsAreAway } from "korvessa-ui/components/widgets/organization-settings/leads/app/leads-table/leads-list";
import { buildLeadActions } from "korvessa-ui/components/widgets/organization-settings/organization-leads-item";
import type { PaginableRef } from "korvessa-ui/composers/paginable/element-refs";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import type { ListedLead } from "korvessa-ui/containers/widgets/organization-settings/organization-leads";
import type { Community } from "korvessa-ui/contexts/community";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { compose } from "korvessa-ui/util/compose/composer";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import { SEARCH_ALL_FIELD } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { NAME_NOT_SHOWN } from "korvessa-utilities/constants/people";
import { useContext, useState } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";
import { useIntl } from "korvessa-vendor/react-intl";

/** What somebody who looks around does at a booth, with the column of its counter. */
const COUNTERS = [
  { field: "visitsCount", className: "visit-count", title: "Visits" },
  { field: "documentViewsCount", className: "document-views-count", title: "Documents" },
  { field: "videoViewsCount", className: "video-views-count", title: "Videos" },
  { field: "clickCount", className: "click-count", title: "Clicks" },
] as const;

type ItemProps = Readonly<{
  item: ListedLead;
  community: Community;
  onRowClick: (lead: ListedLead) => void;
  /**
   * Goes on the tr itself, as TableBody puts its own on the tbody.
   */
  paginableRef?: PaginableRef | undefined;
}>;

/** One lead of the list. */
export function OrganizationLeadsItem({ item: lead, community, onRowClick, paginableRef }: ItemProps) {
  // Each row keeps its own menu state, so opening one menu redraws that row and not the whole
  // table.
  const [isOpen, setIsOpen] = useState(false);
  const appRouter = useAppRouter();
  const { profile: viewer } = useCurrentUser();
  const format = useDateTimeFormatter();
  const { personId, communityId, createdAt } = lead;
  // This only reads what is already stored and subscribes to nothing. Until the profile is there,
  // the picture has no data and the company stays blank; the name does not wait for it, since it
  // is taken from the lead.
  const profile = useTracker(
    () => getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ personId, communityId }),
    [personId, communityId],
  );
  // Built only while the menu is open, so that closed rows do not look up a profile and create
  // buttons for nothing. Without a router the menu stays empty.
  const actions =
    isOpen && appRouter
      ? buildLeadActions({
          ...{ community, lead, onRowClick, appRouter },
          peopleProfile: viewer,
          leadPersonId: personId,
          setVisiblePopover: setIsOpen,
        })
      : [];
  // The whole row is clickable, so the menu's cell stops its clicks from travelling up; otherwise
  // opening the menu would also open the lead. This covers the entries in the popover too, because
  // React passes events up the component tree wherever the content is placed in the page.
  return (
    <tr ref={paginableRef} onClick={() => onRowClick(lead)}>
      <td className="photo">
        <Portrait person={profile ?? {}} photoUrl={profile?.photoUrl()} />
      </td>
      <td className="name">{lead.fullName || NAME_NOT_SHOWN}</td>
      <td className="company">{profile?.companyName}</td>
      {COUNTERS.map(({ field, className }) => (
        <td key={field} className={className}>
          {lead[field]}
        </td>
      ))}
      <td className="created-at">{createdAt && format(createdAt, { showDate: true, showTime: true })}</td>
      <td className="context-menu" onClick={(event) => event.stopPropagation()}>
        <PopoverWithFocusTrap
          open={isOpen}
          onVisibilityChange={setIsOpen}
          placement="bottomRight"
          content={
            <ul className="popover-actions_list">
              {actions.map((action, position) => (
                <li key={position}>{action}</li>
              ))}
            </ul>
          }
        >
          <button
            type="button"
            className="button m-icon-only m-tertiary"
            aria-label="More options"
            aria-haspopup
            aria-expanded={isOpen}
          >
            <Icon name="far fa-ellipsis-h" />
          </button>
        </PopoverWithFocusTrap>
      </td>
    </tr>
  );
}

type BodyProps = PropsWithChildren<Readonly<{ paginableRef?: PaginableRef | undefined }>>;

/**
 * Passed to List as its component, so that the rows sit directly in a tbody, as HTML demands
 * within a table.
 */
function TableBody({ paginableRef, children }: BodyProps) {
  return <tbody ref={paginableRef}>{children}</tbody>;
}

type HeadProps = Readonly<{
  sortBy?: readonly Sort[];
  /**
   * Receives the field alone. The direction is not chosen here, so whoever implements this has to
   * settle it, for instance on a second click on the same column.
   */
  onSort: (sortBy: readonly Readonly<{ field: string }>[]) => void;
}>;

/** The list can be sorted by what was counted, and by when it began. Names are not stored with the leads. */
function Head({ sortBy = [], onSort }: HeadProps) {
  // The field serves both as the column's id and as what is sorted by. A click on "Clicks" calls
  // onSort with [{ field: "clickCount" }], a list of one, so columns are not combined.
  const sorting = (field: string) => ({
    tagName: "th",
    columnId: field,
    sortBy,
    onClick: () => onSort([{ field }]),
  });
  return (
    <thead>
      <tr>
        <th className="photo" aria-label="Picture" />
        <th className="name">Name</th>
        <th className="company">Company</th>
        {COUNTERS.map(({ field, className, title }) => (
          <TableHeaderColumn key={field} className={className} {...sorting(field)}>
            {title}{" "}
          </TableHeaderColumn>
        ))}
        <TableHeaderColumn className="created-at" {...sorting("createdAt")}>
          First visit{" "}
        </TableHeaderColumn>
        <th className="context-menu" aria-label="Options" />
      </tr>
    </thead>
  );
}

type Props = HeadProps &
  Readonly<{
    leads?: readonly ListedLead[];
    /**
     * The count shown to the reader. It is passed in and not taken from leads.length, because the
     * list may hold only the part loaded so far.
     */
    filterCount: number;
    isLoading?: boolean | undefined;
    community: Community;
    /**
     * Only the length matters here: with one term or more the line above the table reads "12
     * found." and no longer speaks of members who have looked at the page.
     */
    searchBy?: readonly SearchTerm[];
    onSearchByFields: (searchBy: readonly SearchTerm[]) => void;
    PaginableManager: Manager;
    /** Opens a lead's details. */
    openLead: (leadId: string) => void;
  }>;

/** The leads of one kind, with how often they have looked at what. */
export const OrganizationLeads = compose(
  paginable(paginableConfigForLeadsList),
  withElementQueries({ defer: true, rebuildPerInstance: true }),
)(function OrganizationLeads({
  leads = [],
  filterCount,
  isLoading,
  community,
  searchBy = [],
  onSearchByFields,
  sortBy,
  onSort,
  PaginableManager,
  openLead,
}: Props) {
  const { formatNumber } = useIntl();
  // The value is read as true while there is a connection, the reverse of what the context's name
  // suggests.
  const isConnected = useContext(OfflineContext);
  // Whoever searches keeps the field in which they type, whatever is found.
  const [hasLeads, setHasLeads] = useState(false);
  // React allows state to be set during render if a condition ends it, and draws again at once;
  // without the check of hasLeads this would loop. The flag is not set back, so after the first
  // lead has been shown none of the early returns below applies any more, and the search field
  // stays mounted with what was typed.
  if (leads.length > 0 && !hasLeads) setHasLeads(true);
  // The order of these three checks counts. Loading comes first, so that the list is not called
  // empty before an answer has arrived.
  if (leads.length === 0 && isLoading && !hasLeads) return <Loading />;
  // Without a connection an empty list proves nothing, so the reader is told that the leads are
  // away and not that nobody came.
  if (leads.length === 0 && !hasLeads && !isConnected) return <LeadsAreAway />;
  // Reached only with a connection, with loading finished and with no lead shown since mounting.
  if (leads.length === 0 && !hasLeads)
    return (
      <EmptyState
        icon="far fa-shoe-prints"
        title="No visitors but your leads"
        text="Members who open your page, your documents or your videos are listed here, until you scan them or they seek contact."
      />
    );
  // Sends a single term over all fields, trimmed, so " ann " is searched as "ann". Clearing the
  // field takes the same way with an empty value.
  const search = (value: string): void =>
    onSearchByFields([{ field: SEARCH_ALL_FIELD, fieldKey: SEARCH_ALL_FIELD, value: value.trim() }]);
  // Each part takes what it shall draw as its component prop: List the table body, Item one row
  // for each lead, LoaderBottom the button at the end. The props beside it, such as item and
  // onRowClick, are meant for that component.
  const { List, Item, LoaderBottom } = PaginableManager;
  // From here on the controls are always drawn, whatever was found. If nothing was, a notice
  // replaces the table, but only once loading has ended; until then just the loader stands below
  // the controls. A filterCount of 1 gives "1 member has", while 0 and 3 give "members have".
  return (
    <>
      <div className="leadsList_controls">
        <p className="app-help-text">
          {searchBy.length > 0
            ? `${formatNumber(filterCount)} found.`
            : `${formatNumber(filterCount)} ${filterCount === 1 ? "member has" : "members have"} looked at your page and not sought contact yet.`}
        </p>
        <SearchInput
          className="searchBox"
          placeholder="Search..."
          onClear={() => search("")}
          onChange={({ target }) => search(target.value)}
        />
      </div>
      {leads.length === 0 && !isLoading && (
        <EmptyState
          icon="far fa-search"
          title="Nobody was found"
          text="Please try another name or company."
        />
      )}
      {leads.length > 0 && (
        <div className="data-table-wrapper">
          <table className="data-table">
            <Head sortBy={sortBy} onSort={onSort} />
            <List component={TableBody}>
              {leads.map((lead) => (
                <Item
                  key={lead._id}
                  name={lead._id}
                  component={OrganizationLeadsItem}
                  item={lead}
                  community={community}
                  onRowClick={({ _id }: ListedLead) => openLead(_id)}
                />
              ))}
            </List>
          </table>
        </div>
      )}
      <LoaderBottom component={ButtonLoader} loading={isLoading} />
    </>
  );
});

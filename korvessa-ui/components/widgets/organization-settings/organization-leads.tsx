import { getCollection } from "korvessa-platform/collection/registry";
import { PopoverWithFocusTrap } from "korvessa-ui/components/meetings/popover-with-focus-trap";
import { Portrait } from "korvessa-ui/components/person/portrait";
import { paginableConfigForLeadsList } from "korvessa-ui/components/paginable/helpers";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { Icon } from "korvessa-ui/components/shared/icon";
import { Loading } from "korvessa-ui/components/shared/loading";
import { ButtonLoader } from "korvessa-ui/components/shared/tables/grouped/button-loader";
import { buildLeadActions } from "korvessa-ui/components/widgets/organization-settings/organization-leads-item";
import type { PaginableRef } from "korvessa-ui/composers/paginable/element-refs";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import type { ListedLead } from "korvessa-ui/containers/widgets/organization-settings/organization-leads";
import type { Community } from "korvessa-ui/contexts/community";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { useState } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";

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
  paginableRef?: PaginableRef | undefined;
}>;

/** One lead of the list. */
export function OrganizationLeadsItem({ item: lead, community, onRowClick, paginableRef }: ItemProps) {
  const [isOpen, setIsOpen] = useState(false);
  const appRouter = useAppRouter();
  const { profile: viewer } = useCurrentUser();
  const format = useDateTimeFormatter();
  const { personId, communityId, createdAt } = lead;
  const profile = useTracker(
    () => getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ personId, communityId }),
    [personId, communityId],
  );
  const actions =
    isOpen && appRouter
      ? buildLeadActions({
          ...{ community, lead, onRowClick, appRouter },
          peopleProfile: viewer,
          leadPersonId: personId,
          setVisiblePopover: setIsOpen,
        })
      : [];
  return (
    <tr ref={paginableRef} onClick={() => onRowClick(lead)}>
      <td className="photo">
        <Portrait person={profile ?? {}} photoUrl={profile?.photoUrl()} />
      </td>
      <td className="name">{lead.fullName ?? "Name not shown"}</td>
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

function TableBody({ paginableRef, children }: BodyProps) {
  return <tbody ref={paginableRef}>{children}</tbody>;
}

type Props = Readonly<{
  leads?: readonly ListedLead[];
  filterCount: number;
  isLoading?: boolean | undefined;
  community: Community;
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
  PaginableManager,
  openLead,
}: Props) {
  if (leads.length === 0)
    return isLoading ? (
      <Loading />
    ) : (
      <EmptyState
        icon="far fa-shoe-prints"
        title="Nobody has looked in yet"
        text="Members who open your page, your documents or your videos are listed here."
      />
    );
  const { List, Item, LoaderBottom } = PaginableManager;
  return (
    <>
      <div className="leadsList_controls">
        <p className="app-help-text">
          {filterCount} {filterCount === 1 ? "member has" : "members have"} looked at your page and not sought
          contact yet.
        </p>
      </div>
      <div className="data-table-wrapper">
        <table className="data-table">
          <thead>
            <tr>
              <th className="photo" aria-label="Picture" />
              <th className="name">Name</th>
              <th className="company">Company</th>
              {COUNTERS.map(({ field, className, title }) => (
                <th key={field} className={className}>
                  {title}
                </th>
              ))}
              <th className="created-at">First visit</th>
              <th className="context-menu" aria-label="Options" />
            </tr>
          </thead>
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
      <LoaderBottom component={ButtonLoader} loading={isLoading} />
    </>
  );
});

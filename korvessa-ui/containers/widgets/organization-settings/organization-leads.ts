/*
 * Builds the table of an organisation's leads of one type, with sorting, search, counts and the
 * names of the people. The fixed terms `noStaff` and `ignoreStaffAssignedTo` are added early,
 * because the count and the search further down read them as props. The leads that are found then
 * go through `withNames`, which joins them with the profiles in the browser before the view gets
 * them.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { searchableTable, sortableTable } from "korvessa-ui/components/shared/tables";
import { OrganizationLeads } from "korvessa-ui/components/widgets/organization-settings/organization-leads";
import { communityAware } from "korvessa-ui/composers/community-aware";
import reduxTable from "korvessa-ui/composers/redux-table";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import countsBySearchData from "korvessa-ui/containers/helpers/counts/by-search-data";
import { leadsBySearch } from "korvessa-ui/containers/helpers/leads/by-search-data";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { LeadType } from "korvessa-utilities/constants/leads";
import { isOnline } from "korvessa-utilities/lib/offline/offline";
import { keyBy } from "korvessa-vendor/lodash";

const { LEADS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

type Lead = RecordIn<typeof LEADS>;

/** A lead with what its list shows of the person. */
export type ListedLead = Lead & Readonly<{ rolesIds?: readonly string[] | undefined; fullName?: string }>;

type Listed = Readonly<{ leads?: readonly Lead[] | undefined }>;

/** Whose profile the browser does not have stays as they are. */
const withNames = composeWhileDrawn(
  ({ leads = [] }: Listed, onData: OnData<Readonly<{ leads: readonly ListedLead[] }>>) => {
    // The first lead's community is used for the whole list, so the leads have to be of one
    // community. An empty list has none and is passed on without a look at the profiles.
    const communityId = leads[0]?.communityId;
    if (!communityId) return onData(null, { leads });
    const peopleIds = leads.map(({ personId }) => personId);
    const profiles = keyBy(
      getCollection(PEOPLE_PROFILES).findBy("peopleIds", { peopleIds, communityId }).fetch(),
      "personId",
    );
    onData(null, {
      leads: leads.map((lead) => {
        // `Object.assign` writes the two fields onto the lead itself and returns that same object,
        // so the lead keeps its prototype. Only the array around the leads is new.
        const profile = profiles[lead.personId];
        return profile
          ? Object.assign(lead, { rolesIds: profile.rolesIds, fullName: profile.getFullName() })
          : lead;
      }),
    });
  },
  { propsToWatch: ["leads"] },
  { composerName: "leadsNames" },
);

/**
 * The count and the search both take these props, so that the total speaks of the same leads as
 * the rows. A filter given to just one of them would make the two disagree.
 */
const FILTERS = ["organizationId", "type", "noStaff", "ignoreStaffAssignedTo"] as const;
const NEWEST_FIRST = [{ field: "createdAt", order: -1 }] as const;
const NAME = "OrganizationLeadsContainer";

/** The leads of one kind that an organisation has. */
export const OrganizationLeadsContainer = compose(
  communityAware({ callerName: NAME }),
  adds("withLeadsTerms", () => ({ noStaff: true, ignoreStaffAssignedTo: true })),
  reduxTable({
    // The type is part of the name, which keeps the tables of two types apart: "PASSIVE" gives
    // `organizationLeadsTable-PASSIVE`.
    getName: ({ type }: Readonly<{ type: LeadType }>) => `organizationLeadsTable-${type}`,
    getDefaults: () => ({ limit: 20, sortBy: NEWEST_FIRST }),
    destroyOnUnmount: true,
  }),
  sortableTable(),
  searchableTable(),
  countsBySearchData({ collection: LEADS, filterProps: FILTERS }),
  leadsBySearch({ filterProps: FILTERS }),
  withNames,
  adds("withIsConnected", () => ({ isConnected: isOnline({ callerName: NAME }) })),
)(OrganizationLeads);

/*
 * Lists sample leads and what the search and the lookup by id should find among them, mostly
 * around who looks after a lead.
 */
import { leadsQueryBuilders } from "korvessa-collections/query-builders/leads/leads";
import { type QueryCases, day, idOf } from "korvessa-collections/query-builders/query-cases";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * `ada` serves both as the person of a lead and as the staff member assigned to one.
 */
const [acme, ada, bob] = [idOf("acme"), idOf("ada"), idOf("bob")];

/**
 * A missing `staffAssignedTo` counts as null, so null finds fresh; staff and met hold null too,
 * but `noStaff` drops them, met through its interactions. With `ignoreStaffAssignedTo` the
 * assignment to ada is disregarded and just the type decides. A regular expression or a word that
 * is no id is refused.
 */
export const leadsCases: readonly QueryCases[] = [
  {
    collection: COLLECTIONS_NAMES.LEADS,
    queries: leadsQueryBuilders,
    documents: {
      fresh: { organizationId: acme, type: "ACTIVE", personId: ada, updatedAt: day(5) },
      mine: { organizationId: acme, type: "ACTIVE", staffAssignedTo: ada, updatedAt: day(4) },
      theirs: { organizationId: acme, type: "PASSIVE", staffAssignedTo: bob, updatedAt: day(3) },
      staff: { organizationId: acme, isOrganizationStaff: true, staffAssignedTo: null, updatedAt: day(2) },
      met: { interactions: [{ isOrganizationStaff: true }], staffAssignedTo: null, updatedAt: day(1) },
    },
    finds: [
      ["search", { noStaff: true, organizationId: acme }, ["fresh", "mine", "theirs"]],
      ["search", { staffAssignedTo: null, noStaff: true }, ["fresh"]],
      ["search", { staffAssignedTo: ada }, ["mine"]],
      ["search", { staffAssignedTo: { $exists: true, $nin: [null, ada] } }, ["theirs"]],
      ["search", { staffAssignedTo: ada, ignoreStaffAssignedTo: true, type: "PASSIVE" }, ["theirs"]],
      ["search", { staffAssignedTo: { $regex: "(a+)+$" } }, false],
      ["search", { staffAssignedTo: "everybody" }, false],
      ["search", { peopleIds: [ada] }, ["fresh"]],
      ["id", { id: idOf("mine") }, ["mine"]],
    ],
  },
];

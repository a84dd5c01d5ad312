/*
 * Lists documents and expected results for the profiles, memberships and talk-now records of
 * organizations. The finds run from plain lookups to searches that combine text, roles,
 * visibility, dates and exclusions. Expected names stand in the order of the answer, and false
 * stands where no list is expected. Names ending in Z appear where the community is left
 * undefined, so such a query reaches beyond one community.
 */
import { organizationsMembershipsQueryBuilders } from "korvessa-collections/query-builders/organizations/memberships/memberships";
import * as profiles from "korvessa-collections/query-builders/organizations/profiles";
import * as talkNow from "korvessa-collections/query-builders/organizations/talk-now";
import { type QueryCases, day, idOf } from "korvessa-collections/query-builders/query-cases";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Acme and zenith serve both as organizationId and as the id of the profile with that name, which
 * is why excludeIds: [acme] drops the profile acme.
 */
const [acme, zenith, ada, bob] = [idOf("acme"), idOf("zenith"), idOf("ada"), idOf("bob")];
/**
 * The sponsor role is held by acme alone. Shutting that role out keeps zenith and quiet, which
 * have no roles at all.
 */
const [hall, sponsor] = [idOf("haLL"), idOf("sponsor")];
/**
 * The text is matched in any case and as plain text. "HAMMER" finds acme through its search cache,
 * "e (t" finds it through the name "Acme (Tools)", and ".*" finds nothing because it is not read
 * as a pattern.
 */
const typed = (value: string) => [{ field: "searchAll", fieldKey: "searchAll", value }];

/**
 * Quiet has no membership and so is expected for isVisible true and false alike. A range from day
 * 2 to before day 3 keeps zenith and drops acme, which changed on day 3 itself. An empty peopleIds
 * finds nobody, while leaving it out finds both memberships, so the two must not be treated as the
 * same. A selection without parameters is likewise empty.
 */
export const organizationsCases: readonly QueryCases[] = [
  {
    collection: COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES,
    queries: profiles,
    documents: {
      acme: {
        name: "Acme (Tools)",
        organizationId: acme,
        locationId: hall,
        rolesIds: [sponsor],
        enabledForTradeShow: true,
        membership: { isVisible: true },
        updatedAt: day(3),
        _searchCache: [{ value: "hammers and nails" }],
      },
      zenith: {
        organizationId: zenith,
        locationId: hall,
        membership: { isVisible: false },
        updatedAt: day(2),
      },
      quiet: { name: "Quiet", updatedAt: day(1) },
      gone: { name: "Acme", removedAt: day(1) },
    },
    finds: [
      ["organizationId", { organizationId: acme }, ["acme"]],
      ["organizationId", {}, false],
      ["search", {}, ["acme", "zenith", "quiet"]],
      ["search", { searchBy: typed("HAMMER") }, ["acme"]],
      ["search", { searchBy: typed("e (t") }, ["acme"]],
      ["search", { searchBy: typed(".*") }, []],
      ["search", { excludeBlank: ["name"], isVisible: true }, ["acme", "quiet"]],
      ["search", { isVisible: false }, ["zenith", "quiet"]],
      ["search", { showOnlyEnabledForTradeShow: true }, ["acme"]],
      ["search", { afterUpdatedAt: day(1), excludeIds: [acme] }, ["zenith"]],
      ["search", { findWithinRange: [{ field: "updatedAt", gte: day(2), lt: day(3) }] }, ["zenith"]],
      ["search", { findWithinRange: [{ field: "$where", gte: day(2) }] }, false],
      ["search", { cannotRolesIds: [sponsor] }, ["zenith", "quiet"]],
      // Two texts are alternatives; the rest of the search holds for both.
      ["search", { _searchCache: [{ value: "nails" }, { value: "saws" }], excludeIds: [acme] }, []],
      [
        "locationIds",
        { communityId: undefined, locationIds: [hall] },
        ["acme", "zenith", "acmeZ", "zenithZ"],
      ],
      ["selection", { mode: "total", excluded: [acme, idOf("gone")] }, ["zenith", "quiet"]],
      ["selection", { selected: [acme, zenith], searchBy: typed("acme") }, ["acme"]],
      ["selection", {}, []],
      ["community", { limit: 1 }, ["acme"]],
      ["id", { id: zenith }, ["zenith"]],
      ["ids", { ids: [zenith] }, ["zenith"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS,
    queries: organizationsMembershipsQueryBuilders,
    documents: {
      ada: { organizationId: acme, personId: ada },
      bob: { organizationId: zenith, personId: bob },
    },
    finds: [
      ["organizationId", { organizationId: acme }, ["ada"]],
      ["peopleIds", { peopleIds: [bob] }, ["bob"]],
      ["peopleIds", { peopleIds: [] }, []],
      ["peopleIds", {}, ["ada", "bob"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.ORGANIZATIONS_TALK_NOW,
    queries: talkNow,
    documents: {
      call: { organizationId: acme, updatedAt: day(1) },
      missed: { organizationId: acme, updatedAt: day(2) },
      other: { organizationId: zenith, updatedAt: day(3) },
    },
    finds: [
      ["organizationId", { organizationId: zenith }, ["other"]],
      ["search", { afterUpdatedAt: day(1) }, ["other", "missed"]],
      [
        "search",
        { searchBy: [{ field: "organizationId", value: acme, comparator: "$eq" }] },
        ["missed", "call"],
      ],
    ],
  },
];

/*
 * Lists sample communities and the results expected from the address query and the search. The
 * constants below supply terms that many finds share, and each find spreads one of them before
 * adding its own. The closed and gone documents are there to be left out: no find expects them.
 */
import { communitiesQueries } from "korvessa-collections/query-builders/communities";
import { HERE, type QueryCases, day } from "korvessa-collections/query-builders/query-cases";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Terms for a search within one account; the explicit undefined keeps a community id out of the
 * terms.
 */
const account = { communityId: undefined, accountId: HERE };
/**
 * Terms for a lookup by address, which happens before any community or account is known.
 */
const host = { communityId: undefined };
/**
 * Names the two date fields that a calendar range is compared with.
 */
const calendar = { startsAtField: "startsAt", endsAtField: "endsAt" };

/**
 * Finds without an account expect fairZ beside fair; those with `accountId: HERE` expect fair
 * alone. A calendar range selects by overlap, with both ends included. Days 10 to 12 lie inside
 * school's 9 to 13, so school is found though it neither starts nor ends in them. Days 5 to 9
 * touch fair's last day and school's first, so both are found, and days 6 to 8 fall in the gap and
 * find nothing. Operators such as `$ne` or `$where` in the terms of the address query must be
 * refused.
 */
export const communitiesCases: readonly QueryCases[] = [
  {
    collection: COLLECTIONS_NAMES.COMMUNITIES,
    queries: communitiesQueries,
    documents: {
      fair: {
        accountId: HERE,
        slug: "fair",
        domain: "fair.org",
        name: "Spring Fair",
        type: 1,
        hasLaunched: true,
        startsAt: day(3),
        endsAt: day(5),
        updatedAt: day(5),
        _searchCache: [{ value: "spring fair", tags: ["identity"] }],
      },
      school: {
        accountId: HERE,
        slug: "school",
        name: "Summer School",
        type: 2,
        isSandbox: true,
        visibleOnContainer: true,
        startsAt: day(9),
        endsAt: day(13),
        updatedAt: day(4),
      },
      closed: { accountId: HERE, slug: "closed", disabledAt: day(1), rerouteUrl: "x" },
      gone: { accountId: HERE, slug: "gone", removedAt: day(1) },
    },
    finds: [
      ["enabled", { ...host, slug: "fair" }, ["fair", "fairZ"]],
      ["enabled", { ...host, domain: "fair.org", reroute: false }, ["fair", "fairZ"]],
      ["enabled", { ...host, slug: "closed" }, []],
      ["enabled", { ...host, slug: "gone", removedAt: true }, []],
      ["enabled", { ...host, slug: undefined, reroute: true }, false],
      ["enabled", { ...host, slug: { $ne: "x" } }, false],
      ["enabled", { ...host, $where: "sleep(1)" }, false],
      ["search", account, ["fair", "school"]],
      ["search", { accountOptional: true, types: [1] }, ["fair", "fairZ"]],
      ["search", { ...account, type: 2 }, ["school"]],
      ["search", { ...account, hasLaunched: true }, ["fair"]],
      ["search", { ...account, visibleOnContainer: true }, ["school"]],
      ["search", { ...account, sandbox: false }, ["fair"]],
      ["search", { ...account, sandbox: true }, ["school"]],
      ["search", { ...account, _searchCache: [{ value: " Fair", tags: "identity" }] }, ["fair"]],
      ["search", { ...account, _searchCache: [{ value: "fair", tags: ["other"] }] }, []],
      // What always holds does not join the alternatives of a text search.
      [
        "search",
        {
          ...account,
          sandbox: false,
          searchBy: [{ field: "name", value: "s", comparator: "$regex", disjunctive: true }],
        },
        ["fair"],
      ],
      [
        "search",
        { ...account, findWithinRange: { ...calendar, startsAtDate: day(10), endsAtDate: day(12) } },
        ["school"],
      ],
      [
        "search",
        { ...account, findWithinRange: { ...calendar, startsAtDate: day(5), endsAtDate: day(9) } },
        ["fair", "school"],
      ],
      [
        "search",
        { ...account, findWithinRange: { ...calendar, startsAtDate: day(6), endsAtDate: day(8) } },
        [],
      ],
      ["search", { ...account, findWithinRange: [{ field: "startsAt", gte: day(1) }] }, false],
    ],
  },
];

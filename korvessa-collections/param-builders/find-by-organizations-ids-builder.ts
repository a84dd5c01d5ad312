/*
 * Limits records by the organisations they are open to. Given ids come first; the flag
 * `organizationsIdsRequired` counts only when there are none.
 */
import { schema } from "korvessa-platform/schema/schema";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { always, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Records that are open to every organisation or to one of these. */
export const findByOrganizationsIdsBuilder = paramBuilder(
  schema({ organizationsIdsRequired: Flag }).extend(idsSchema("organizationsIds", { optional: true })),
  ({ organizationsIds = [], organizationsIdsRequired }) => {
    // A missing list and an empty one both mean open to everyone, so such records are found
    // whichever ids are given.
    if (organizationsIds.length > 0)
      return always({
        $or: [
          { organizationsIds: { $exists: false } },
          { organizationsIds: { $eq: [] } },
          { organizationsIds: { $in: organizationsIds } },
        ],
      });
    // With neither ids nor the flag, nothing is filtered.
    return organizationsIdsRequired ? { organizationsIds: { $exists: false } } : {};
  },
);

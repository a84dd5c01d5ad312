/*
 * Provides an example permission and an example permission role, each with its schema and an
 * update, keyed by collection name.
 */
import permissionSchema from "korvessa-schema/models/permissions/permission";
import roleSchema from "korvessa-schema/models/permissions/role";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ID, OTHER_ID, sample, type Samples, STAMPS } from "./sample";

/**
 * The update turns a grant into a denial by setting cannot and removing can in one modifier. Its
 * three operators touch different fields, as MongoDB rejects conflicting paths. sourceIds grows
 * from ID alone to ID and OTHER_ID.
 */
export const permissionsSamples: Samples = {
  [COLLECTIONS_NAMES.PERMISSIONS]: sample(
    permissionSchema,
    {
      group: "meetings",
      can: ["read"],
      autoUpdateSource: true,
      sourceIds: [ID],
      targetIds: [OTHER_ID],
      communityId: ID,
      ...STAMPS,
    },
    { $set: { cannot: ["read"], isCustom: true }, $unset: { can: "" }, $push: { sourceIds: OTHER_ID } },
  ),
  [COLLECTIONS_NAMES.PERMISSIONS_ROLES]: sample(
    roleSchema,
    { name: "attendee", communityId: ID },
    { $set: { labelId: ID } },
  ),
};

import { idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Records of the community, and those that belong to none. */
export const findByCommunityIdOrNotExistsBuilder = paramBuilder(
  idSchema("communityId"),
  ({ communityId }) => ({ $or: [{ communityId }, { communityId: null }] }),
);

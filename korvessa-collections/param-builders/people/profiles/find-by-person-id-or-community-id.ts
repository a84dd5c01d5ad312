import { Id, schema } from "korvessa-platform/schema/schema";
import { requiredWhenUnset } from "korvessa-schema/utils/custom";
import { OptionalId } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** A person's profiles in all communities, else all profiles of one community. */
export const findByPersonOrCommunityId = paramBuilder(
  schema({ personId: { ...Id, ...requiredWhenUnset("communityId") }, communityId: OptionalId }),
  ({ personId, communityId }) => (personId ? { personId } : { communityId }),
);

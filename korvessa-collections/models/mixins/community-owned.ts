/*
 * Adds to a record class the way to the community whose id the record holds. The base class must
 * have a communityId, and the lookup runs anew on each call.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { ClassOf } from "korvessa-collections/helpers/mix";
import type Community from "korvessa-collections/models/communities/community";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Records that belong to a community know it. */
const communityOwned =
  () =>
  <Base extends ClassOf<{ communityId: string }>>(base: Base) =>
    class CommunityOwned extends base {
      community(): Community | undefined {
        return getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(this.communityId);
      }
    };

export default communityOwned;

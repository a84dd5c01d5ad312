import type { Collection, WriteOptions } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { WriteContext } from "korvessa-collections/collections/mixins/hooks";
import { logMongoQueries } from "korvessa-utilities/common/logs/mongo-queries";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import { memberOf, textsIn } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_TYPES } from "korvessa-utilities/constants/community-types";

/**
 * Removes what an account knows of somebody when their last profile in its events is gone, or at once with the
 * account. The context holds, under `idsKey`, whose profiles were removed; `entityField` is where profiles name them.
 * `options` go with the removal.
 */
export function profileAfterRemove(
  profiles: Collection,
  entities: Collection,
  context: WriteContext,
  includingAccount: boolean,
  idsKey: string,
  entityField: string,
  options: WriteOptions = {},
): void {
  const log = (message: string, ...values: readonly unknown[]): void =>
    logMongoQueries(`profileAfterRemove: ${entities._name}${message}`, ...values);
  const ids = textsIn(context[idsKey]);
  if (ids.length === 0) {
    log(" no ids to remove");
    return;
  }
  log("", ids, `includingAccount=${includingAccount}`);
  const remove = (id: string | Readonly<{ $in: readonly string[] }>): void =>
    void entities.remove({ _id: id }, options, buildNoopThrow());
  if (includingAccount) {
    log(" including account - ", ids);
    remove({ $in: ids });
    return;
  }

  const [entity] = entities.table.find({
    selector: { _id: { $in: ids } },
    limit: 1,
    fields: { accountId: 1 },
  });
  if (!entity) return;
  const { accountId } = entity;
  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES).table.find({
    selector: { accountId },
    fields: { type: 1 },
  });
  const communitiesIds = communities.map(({ _id }) => _id);
  log("", accountId, "communitiesIds=", communitiesIds);
  // Its members have a profile there as well, so that they find their events: it keeps nobody who has left them all.
  const container = communities.find(({ type }) => type === COMMUNITY_TYPES.ACCOUNT_CONTAINER.value)?._id;
  for (const id of ids) {
    const selector = { [entityField]: id, communityId: { $in: communitiesIds } };
    const left = profiles.table.find({ selector, fields: { communityId: 1, "membership.isAdmin": 1 } });
    const isLeft = left.some(
      ({ communityId, membership }) => communityId !== container || memberOf(membership, "isAdmin"),
    );
    log(`. Profiles ${isLeft ? "" : "not "}found for entity ${entityField}`, id);
    if (isLeft) continue;
    log("no profiles left - ", id);
    // What follows from that removes the entity too.
    if (left.length > 0) profiles.remove({ _id: { $in: left.map(({ _id }) => _id) } }, options);
    else remove(id);
  }
}

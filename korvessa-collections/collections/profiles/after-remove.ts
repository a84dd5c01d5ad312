import { getCollection } from "korvessa-platform/collection/registry";
import type { StoredCollection } from "korvessa-collections/collections/helpers/stored";
import type { WriteContext } from "korvessa-collections/collections/mixins/hooks";
import { logMongoQueries } from "korvessa-utilities/common/logs/mongo-queries";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import { textsIn } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Removes what an account knows of somebody when their last profile in its communities is gone, or at once with the
 * account. The context holds, under `idsKey`, whose profiles were removed; `entityField` is where profiles name them.
 */
export function profileAfterRemove(
  profiles: StoredCollection,
  entities: StoredCollection,
  context: WriteContext,
  includingAccount: boolean,
  idsKey: string,
  entityField: string,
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
    void entities.remove({ _id: id }, {}, buildNoopThrow());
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
  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES).table;
  const communitiesIds = communities
    .find({ selector: { accountId }, fields: { _id: 1 } })
    .map(({ _id }) => _id);
  log("", accountId, "communitiesIds=", communitiesIds);
  for (const id of ids) {
    const selector = { [entityField]: id, communityId: { $in: communitiesIds } };
    const isLeft = profiles.table.count({ selector, limit: 1 }) > 0;
    log(`. Profiles ${isLeft ? "" : "not "}found for entity ${entityField}`, id);
    if (isLeft) continue;
    log("no profiles left - ", id);
    remove(id);
  }
}

import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { currentComputation, nonreactive } from "korvessa-platform/reactivity/computation";
import { ResultCache } from "korvessa-collections/collections/helpers/result-cache";
import type Community from "korvessa-collections/models/communities/community";
import type Permission from "korvessa-collections/models/permissions/permission";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What a community has ruled. */
export type RuleBook = Readonly<{
  /** Without those that an administrator has removed. */
  rules: readonly Permission[];
  /** The id of each built-in role, by its name. */
  roleIds: ReadonlyMap<string, string>;
}>;

const books = new ResultCache<RuleBook>({ keyPrefix: "permission-rules" });

const communities = new ResultCache<Community | undefined>({ keyPrefix: "permission-communities" });

const { COMMUNITIES, PERMISSIONS, PERMISSIONS_ROLES } = COLLECTIONS_NAMES;

export const communityOf = (communityId: string): Community | undefined =>
  communities.recall(communityId, () => getCollection(COMMUNITIES).findOne(communityId));

/** Lets the running computation run again when the answer to a question changes. */
function dependOn(collection: typeof PERMISSIONS | typeof PERMISSIONS_ROLES, selector: Selector): void {
  const computation = currentComputation();
  if (!computation) return;
  getCollection(collection).table.depend({ selector }, computation);
}

function read(communityId: string): RuleBook {
  const rules = getCollection(PERMISSIONS).find({ communityId, customRemovedAt: null }).fetch();
  const roles = getCollection(PERMISSIONS_ROLES).table.find({
    selector: { communityId, name: { $ne: null } },
  });
  return { rules, roleIds: new Map(roles.map(({ _id, name }) => [String(name), _id])) };
}

/** Rules are asked for often and seldom written: they are read once, and anew after each change. */
export function ruleBookOf(communityId: string): RuleBook {
  dependOn(PERMISSIONS, { communityId });
  dependOn(PERMISSIONS_ROLES, { communityId });
  return nonreactive(() => books.recall(communityId, () => read(communityId)));
}

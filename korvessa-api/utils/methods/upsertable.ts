import type { UpdateResult } from "korvessa-platform/collection/table";
import { isFields } from "korvessa-platform/ejson";
import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import { logMethods } from "korvessa-utilities/common/logs/methods";
import { collectionOf, type NamedCollection } from "./collection-of";
import { loggable } from "./loggable";
import { step } from "./step";

/**
 * Sets `changes` on the document of the caller's community that `selector` finds. Without one it inserts a
 * document that also has the fields of `doc`.
 */
const upsertable = (
  named: NamedCollection,
  toAnswer: (result: UpdateResult) => unknown = (result) => result,
): MethodMixin =>
  step(({ communityId }, argument, next) => {
    const collection = collectionOf(named);
    const { selector, changes, doc } = argument;
    const $set = { ...(isFields(changes) && changes), communityId };
    const given = { ...(isFields(doc) && doc) };
    // A field is either changed or set for a new document.
    const $setOnInsert = Object.fromEntries(Object.entries(given).filter(([name]) => !(name in $set)));
    const own = { ...(isFields(selector) && selector), communityId: communityId ?? null };
    const result = collection.upsert(own, { $set, $setOnInsert });
    logMethods(`[upsertable] upserting ${collection._name}`, loggable({ selector, $set, $setOnInsert }));
    return next ? next({ selector, changes }) : toAnswer(result);
  });

export default upsertable;

import type { NewDocument } from "korvessa-platform/collection/collection";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import { logMethods } from "korvessa-utilities/common/logs/methods";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";
import { CRUD, type TargetRole } from "korvessa-utilities/constants/permissions";
import { isOnline } from "korvessa-utilities/lib/offline/offline";
import { collectionOf, type NamedCollection } from "./collection-of";
import { permissions } from "./permissions";
import { loggable } from "./loggable";
import { step } from "./step";

type CreatableOptions = Readonly<{
  /** No two documents of a community have the same values in these fields. */
  uniqBy?: readonly string[];
  /** False answers null for a second one instead of refusing it. */
  uniqByThrows?: boolean;
  /** What the caller must be allowed to create. */
  target?: TargetRole;
  /** Win over what the client sends. */
  attributes?: Readonly<Fields>;
  /** While there is a connection, the browser waits for the server instead of showing the document at once. */
  serverOnly?: boolean;
}>;

/** Each field with exactly this value: what looks like a condition is none. */
export const exactly = (fields: readonly string[], document: Readonly<Fields>): Fields =>
  Object.fromEntries(fields.map((field) => [field, { $eq: document[field] ?? null }]));

/** Inserts the `doc` of the argument into the caller's community. */
const creatable = (
  named: NamedCollection,
  { uniqBy, uniqByThrows = true, target, attributes = {}, serverOnly = false }: CreatableOptions = {},
): MethodMixin =>
  step((call, argument, next) => {
    const doc: NewDocument = isFields(argument["doc"]) ? argument["doc"] : {};
    if (serverOnly && call.isSimulation && isOnline({ callerName: "methodCall" }))
      return next?.({ ...argument, doc });
    const { communityId, userId } = call;
    const collection = collectionOf(named);
    if (target)
      permissions().canOrThrow({ communityId, source: userId ?? undefined, action: CRUD.CREATE, target });
    if (uniqBy) {
      const present = {
        ...exactly(uniqBy, doc),
        communityId: communityId ?? null,
        removedAt: null,
      };
      if (collection.find(present).count() > 0) {
        if (!uniqByThrows) return null;
        throw new MethodError(
          NOT_ALLOWED_ERROR,
          "This item already exists and duplicates are not allowed.",
          Object.fromEntries(uniqBy.map((field) => [field, doc[field]])),
        );
      }
    }
    logMethods(`[creatable] creating ${uniqBy?.join() ?? ""}`, loggable({ doc }));
    const result = collection.insert({ ...doc, communityId, ...attributes });
    return next ? next({ ...argument, doc, result }) : result;
  });

export default creatable;

import { flattenKeys } from "korvessa-collections/helpers/mongo-query-helper";
import { type Fields, isFields } from "korvessa-platform/ejson";
import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import { _console } from "korvessa-utilities/common/console";
import { logMethods } from "korvessa-utilities/common/logs/methods";
import { get } from "korvessa-vendor/lodash";
import { collectionOf, type NamedCollection } from "./collection-of";
import { loggable } from "./loggable";
import { step } from "./step";

type Filter = (given: Readonly<Fields>) => Readonly<Fields> | null | undefined;

type UpdatableOptions = Readonly<{
  /** Of these fields only the leaves that are given change, not the whole. */
  flatten?: readonly string[];
  selectorFilter?: Filter;
  changesFilter?: Filter;
  /** The browser waits for the server instead of showing the change at once. */
  serverOnly?: boolean;
  /** For documents that belong to no community. */
  skipCommunityScope?: boolean;
  validateRequiredDynamicAttributes?: boolean;
}>;

const same: Filter = (given) => given;

/** Sets the `changes` of the argument, or what stands in them at a path, on the document that `selector` names. */
const updatable = (
  collection: NamedCollection,
  path: string | null = null,
  {
    flatten = [],
    selectorFilter = same,
    changesFilter = same,
    serverOnly = false,
    skipCommunityScope = false,
    validateRequiredDynamicAttributes,
  }: UpdatableOptions = {},
): MethodMixin =>
  step((call, argument, next) => {
    const selector = isFields(argument["selector"]) ? argument["selector"] : {};
    const changes = isFields(argument["changes"]) ? argument["changes"] : {};
    const { communityId } = call;
    if (!communityId)
      _console.warn(
        "updatable running without communityId, that should be used only for entities with community scope and also in methods with community scope",
        selector,
        changes,
      );
    if (serverOnly && call.isSimulation) return undefined;
    const filtered = changesFilter(changes) ?? {};
    const chosen: unknown = path === null ? filtered : get(filtered, path);
    const hasScope = !skipCommunityScope;
    // Without a community of their own the caller reaches no other's documents.
    const _selector = {
      ...selectorFilter(selector),
      ...(hasScope && { communityId: communityId ?? null }),
    };
    const $set = flattenKeys(
      { ...(isFields(chosen) && chosen), ...(hasScope && communityId && { communityId }) },
      [],
      { only: flatten },
    );
    logMethods(`[updatable] updating ${path ?? ""}`, loggable({ _selector, $set }));
    const result = collectionOf(collection).update(
      _selector,
      { $set },
      { validateRequiredDynamicAttributes },
    );
    return next ? next({ selector, changes }) : result;
  });

export default updatable;

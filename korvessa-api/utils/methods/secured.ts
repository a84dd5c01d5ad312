/*
 * Builds a mixin that puts a list of permission checks together for the calling user and hands it
 * to the permissions before the wrapped step runs. When not silent, a refusal is thrown and the
 * wrapped step never starts.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  type Action,
  CRUD,
  type PermissionCondition,
  type PermissionGroup,
  TARGET_ROLES,
  type TargetRole,
} from "korvessa-utilities/constants/permissions";
import { type Check, permissions } from "./permissions";
import { step } from "./step";

type SecurityRule = Readonly<{
  can: Action;
  target: TargetRole;
  group?: PermissionGroup;
  when?: PermissionCondition;
}>;

/** Lets through who may read the community and passes every rule. Silently it answers others nothing. */
const secured = (
  rules: readonly SecurityRule[],
  { silent = false }: Readonly<{ silent?: boolean }> = {},
): MethodMixin =>
  step(({ communityId, userId }, argument, next) => {
    const source = userId ?? undefined;
    // The stored community is the target of the read check; if none is found, the general
    // community role stands in, so the check is still made.
    const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
    // Reading comes first and is checked even when `rules` is empty; two rules make three checks.
    const checks: Check[] = [
      { communityId, source, action: CRUD.READ, target: community ?? TARGET_ROLES.COMMUNITY },
      ...rules.map(({ can, target, group, when }) => ({
        communityId,
        source,
        action: can,
        target,
        options: { group, when },
      })),
    ];
    if (silent && permissions().cannotEvery(checks)) return undefined;
    if (!silent) permissions().canEveryOrThrow(checks);
    return next?.(argument);
  });

export default secured;

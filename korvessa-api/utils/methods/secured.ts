import { getCollection } from "korvessa-platform/collection/registry";
import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  type Action,
  CRUD,
  type PermissionCondition,
  type PermissionGroup,
  type TargetRole,
} from "korvessa-utilities/constants/permissions";
import { canEveryOrThrow, cannotEvery, type PermissionCheck } from "./permissions";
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
  step(({ communityId, userId: source }, argument, next) => {
    const community = communityId && getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
    const checks: PermissionCheck[] = [
      { communityId, source, action: CRUD.READ, target: community },
      ...rules.map(({ can, target, group, when }) => ({
        communityId,
        source,
        action: can,
        target,
        options: { group, when },
      })),
    ];
    if (silent && cannotEvery(checks)) return undefined;
    if (!silent) canEveryOrThrow(checks);
    return next?.(argument);
  });

export default secured;

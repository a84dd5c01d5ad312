import { callOperation } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Action, PermissionCondition, PermissionGroup } from "korvessa-utilities/constants/permissions";
import { collectionOf } from "./collection-of";

/** Whether somebody may do something in a community, as its administrators have ruled. */
export type PermissionCheck = Readonly<{
  communityId: string | undefined;
  /** The acting user's id, or a profile. */
  source: unknown;
  action: Action;
  /** A target's name, or a record such as the community. */
  target: unknown;
  options?: Readonly<{
    group?: PermissionGroup | undefined;
    when?: PermissionCondition | undefined;
    context?: unknown;
  }>;
}>;

const permissions = () => collectionOf(COLLECTIONS_NAMES.PERMISSIONS);

/** These throw a method error when the community's rules refuse. */
export const canOrThrow = (check: PermissionCheck): void =>
  void callOperation(permissions(), "canOrThrow", check);
export const canEveryOrThrow = (checks: readonly PermissionCheck[]): void =>
  void callOperation(permissions(), "canEveryOrThrow", checks);

export const cannotEvery = (checks: readonly PermissionCheck[]): boolean =>
  Boolean(callOperation(permissions(), "cannotEvery", checks));

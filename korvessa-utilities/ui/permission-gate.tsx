import { getCollection } from "korvessa-platform/collection/registry";
import { useTracker } from "korvessa-platform/reactivity/use-tracker";
import { callOperation } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { ReactNode } from "korvessa-vendor/react";

export type PermissionGateProps = Readonly<{
  children?: ReactNode;
  communityId: string;
  /** Who acts: a profile or a role. */
  source: unknown;
  action: string;
  /** What is acted on: the name of a target role, or a record. */
  target: unknown;
  group?: string;
  options?: Readonly<Record<string, unknown>>;
}>;

/** Shows its children to those who may do what they offer. */
export function PermissionGate({
  children,
  communityId,
  source,
  action,
  target,
  group,
  options,
}: PermissionGateProps): ReactNode {
  const question = { communityId, source, action, target, options: { group, ...options } };
  const isAllowed = useTracker(() =>
    callOperation(getCollection(COLLECTIONS_NAMES.PERMISSIONS), "can", question),
  );
  return isAllowed === true ? children : null;
}

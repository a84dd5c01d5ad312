/*
 * Asks the permissions collection about the action that the properties describe and renders the
 * children only on a yes, otherwise nothing.
 */
import { type Collections, getCollection } from "korvessa-platform/collection/registry";
import { useTracker } from "korvessa-platform/reactivity/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { PropsWithChildren, ReactNode } from "korvessa-vendor/react";

type Question = Parameters<Collections["permissions"]["can"]>[0];

/**
 * `group` stands beside the question's other members for the caller's ease; the component puts it
 * back into `options` before asking.
 */
type Props = Omit<Question, "options"> & Pick<NonNullable<Question["options"]>, "group"> & PropsWithChildren;

/** Shows its children to those who may do what they offer. */
export function PermissionGate({ children, group, ...question }: Props): ReactNode {
  const isAllowed = useTracker(() =>
    getCollection(COLLECTIONS_NAMES.PERMISSIONS).can({ ...question, options: { group } }),
  );
  return isAllowed ? children : null;
}

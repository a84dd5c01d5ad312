import type { RuleBook } from "korvessa-collections/collections/permissions/rule-book";
import type { Bearer, Source } from "korvessa-collections/collections/permissions/subject";
import type Permission from "korvessa-collections/models/permissions/permission";
import {
  type Action,
  type PermissionCondition,
  type PermissionGroup,
  SOURCE_ROLES,
  TARGET_ROLES,
} from "korvessa-utilities/constants/permissions";

/** Whether somebody may do something in a community. */
export type Check = Readonly<{
  communityId: string | undefined;
  source: Source;
  action: Action | readonly Action[];
  /** The name of a role, or a record. */
  target: string | Bearer;
  options?: Readonly<{
    /** Only rules of the group count. */
    group?: PermissionGroup | undefined;
    /** What is asked for only concerns what is the source's own. */
    when?: PermissionCondition | undefined;
    /** The records that are concerned, for rules that are limited to a role. */
    context?: object | undefined;
  }>;
}>;

/** The rules that speak of a case, and among them those that decide it. */
export type Verdict = Readonly<{ can: readonly Permission[]; cannot: readonly Permission[] }>;

/** Somebody may what a rule allows and none forbids. */
export const decide = ({ can, cannot }: Verdict): boolean => can.length > 0 && cannot.length === 0;

/** The ids of the roles that somebody or something has. */
function rolesIdsOf(bearer: string | Bearer, { roleIds }: RuleBook): string[] {
  const named = (names: readonly string[]): string[] => names.flatMap((name) => roleIds.get(name) ?? []);
  if (typeof bearer === "string") return named([bearer]);
  if (bearer.getRoles) return (bearer.getRoles() ?? []).map(({ _id }) => _id);
  return named(bearer._roles?.() ?? []);
}

/** The roles that count in favour of somebody who acts, and those that count against them. */
export type SourceRoles = Readonly<{ can: readonly string[]; cannot: readonly string[] }>;

/**
 * Members without any label's role share one. What it allows is not meant for visitors, who have it too; what it
 * forbids does not concern members who have a label's role beside it.
 */
export function sourceRolesOf(source: Bearer, book: RuleBook): SourceRoles {
  const all = rolesIdsOf(source, book);
  const others = all.filter((id) => id !== book.roleIds.get(SOURCE_ROLES.NO_ROLE));
  const hasLabelRole = source.getRoles?.()?.some(({ labelId }) => labelId);
  return { can: source.isVisitor ? others : all, cannot: hasLabelRole ? others : all };
}

/** The roles of what is acted on: rules about everything are about it too. */
export function targetIdsOf(target: string | Bearer, book: RuleBook): string[] {
  return [...rolesIdsOf(target, book), ...rolesIdsOf(TARGET_ROLES.ALL, book)];
}

const meet = (some: readonly string[], others: readonly string[]): boolean =>
  some.some((id) => others.includes(id));

/** The rules about what somebody does, those about the actions apart: one allows them all, or forbids any. */
export function rulesFor(
  rules: readonly Permission[],
  source: SourceRoles,
  action: Check["action"],
): Verdict {
  const actions = [action].flat();
  return {
    can: rules.filter(
      ({ can, sourceIds }) =>
        can && actions.every((each) => can.includes(each)) && meet(sourceIds, source.can),
    ),
    cannot: rules.filter(
      ({ cannot, sourceIds }) =>
        cannot && actions.some((each) => cannot.includes(each)) && meet(sourceIds, source.cannot),
    ),
  };
}

/** Of these rules the ones that are about one of the targets, and pass a further test. */
export function about(
  { can, cannot }: Verdict,
  targetIds: readonly string[],
  passes: (rule: Permission) => boolean = () => true,
): Verdict {
  const isMeant = (rule: Permission): boolean => meet(rule.targetIds, targetIds) && passes(rule);
  return { can: can.filter(isMeant), cannot: cannot.filter(isMeant) };
}

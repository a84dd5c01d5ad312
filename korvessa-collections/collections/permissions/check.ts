import type { RuleBook } from "korvessa-collections/collections/permissions/rule-book";
import type { Bearer, Source } from "korvessa-collections/collections/permissions/subject";
import type Permission from "korvessa-collections/models/permissions/permission";
import {
  type Action,
  type PermissionCondition,
  type PermissionGroup,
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
export function rolesIdsOf(bearer: string | Bearer, { roleIds }: RuleBook): string[] {
  const named = (names: readonly string[]): string[] => names.flatMap((name) => roleIds.get(name) ?? []);
  if (typeof bearer === "string") return named([bearer]);
  if (bearer.getRoles) return (bearer.getRoles() ?? []).map(({ _id }) => _id);
  return named(bearer._roles?.() ?? []);
}

/** The same for what is acted on: rules about everything are about it too. */
export function targetIdsOf(target: string | Bearer, book: RuleBook): string[] {
  return [...rolesIdsOf(target, book), ...rolesIdsOf(TARGET_ROLES.ALL, book)];
}

const meet = (some: readonly string[], others: readonly string[]): boolean =>
  some.some((id) => others.includes(id));

/** The rules about what somebody does, those about the actions apart: one allows them all, or forbids any. */
export function rulesFor(
  rules: readonly Permission[],
  { sourceIds, action }: Readonly<{ sourceIds: readonly string[]; action: Check["action"] }>,
): Verdict {
  const actions = [action].flat();
  const own = rules.filter((rule) => meet(rule.sourceIds, sourceIds));
  return {
    can: own.filter(({ can }) => can && actions.every((each) => can.includes(each))),
    cannot: own.filter(({ cannot }) => cannot && actions.some((each) => cannot.includes(each))),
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

import { getCollection } from "korvessa-platform/collection/registry";
import type { RuleSpec } from "korvessa-collections/collections/permissions/rule-spec";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  type Action,
  CRUD,
  type LabelRole,
  type PermissionGroup,
  SIDES,
  SOURCE_ROLES,
  TARGET_ROLES,
} from "korvessa-utilities/constants/permissions";
import { valuesOf } from "korvessa-utilities/constants/table";

/** A rule before it belongs to a community. */
export type Rule = Omit<RuleSpec, "communityId">;

/** The rules of one kind of community, with the labels that this one has. */
export type RuleSet = (communityId: string) => Rule[];

type Role = string | LabelRole;
type Further = Omit<Rule, "source" | "target" | "group" | "can" | "cannot">;

export const ALL: readonly Action[] = valuesOf(CRUD);

/** "Attendees can read pages." */
export const can = (
  source: Rule["source"],
  actions: readonly Action[],
  target: Rule["target"],
  group?: PermissionGroup,
  further: Further = {},
): Rule => ({ source, can: actions, target, ...(group && { group }), ...further });

export const cannot = (
  source: Rule["source"],
  actions: readonly Action[],
  target: Rule["target"],
  group?: PermissionGroup,
  further: Further = {},
): Rule => ({ source, cannot: actions, target, ...(group && { group }), ...further });

export const SYSTEM_RULE = { systemAttribute: true } as const;

export const adminCanDoAnything = (group?: PermissionGroup): Rule =>
  can(SOURCE_ROLES.ADMIN, ALL, TARGET_ROLES.ALL, group);

export const korvessaAdminCanDoAnything = (group?: PermissionGroup): Rule =>
  can(SOURCE_ROLES.KORVESSA_ADMIN, ALL, TARGET_ROLES.ALL, group, SYSTEM_RULE);

/** The labels that a community uses for permissions, as the roles that they stand for. */
function labelRoles(communityId: string, collectionName: CollectionName): Required<LabelRole>[] {
  const marked = { communityId, collectionName, isUsedForPermissions: true };
  return getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES)
    .findFetch(marked)
    .flatMap((attribute) => attribute.getLabelSetLabels())
    .map(({ _id, name }) => ({ labelId: _id, labelName: name, collectionName }));
}

/** The rule about the labels of a kind, and what else is given, on one of its sides. */
export const permissionsForAttribute = (
  rule: Partial<Rule>,
  {
    communityId,
    collectionName,
    side = SIDES.SOURCE,
    extra = [],
  }: Readonly<{
    communityId: string;
    collectionName: CollectionName;
    side?: typeof SIDES.SOURCE | typeof SIDES.TARGET;
    extra?: readonly Role[];
  }>,
): Rule[] => {
  const roles = [...labelRoles(communityId, collectionName), ...extra];
  return [{ source: [], target: [], [side]: roles, ...rule }];
};

type Labels = Readonly<{
  collectionName?: CollectionName;
  extra?: readonly Role[];
  /** Leaves out the labels that people get by these roles in a meeting. */
  meetingRoleKeysToExclude?: readonly string[];
}>;

function rolesBy(
  communityId: string,
  names: readonly string[] | undefined,
  { collectionName, extra = [], meetingRoleKeysToExclude = [] }: Labels,
): readonly Role[] {
  if (names) return names;
  const excluded = getCollection(COLLECTIONS_NAMES.LABELS)
    .findLabelsByMeetingRoles(communityId, meetingRoleKeysToExclude)
    .map(({ _id }) => _id);
  const roles = collectionName ? labelRoles(communityId, collectionName) : [];
  return [...roles.filter(({ labelId }) => !excluded.includes(labelId)), ...extra];
}

/** The rule about labels on both of its sides; none when nobody is left who acts. */
export function permissionsForAttributes({
  communityId,
  permission,
  sourceLabelConfig: { roleNames, ...sourceLabels },
  targetLabelConfig: { rolesNames, ...targetLabels } = {},
}: Readonly<{
  communityId: string;
  permission: Omit<Rule, "source" | "target">;
  sourceLabelConfig: Labels & Readonly<{ roleNames?: readonly string[] }>;
  targetLabelConfig?: Labels & Readonly<{ rolesNames?: readonly string[] }>;
}>): Rule[] {
  const source = rolesBy(communityId, roleNames, sourceLabels);
  if (source.length === 0) return [];
  return [{ source, ...permission, target: rolesBy(communityId, rolesNames, targetLabels) }];
}

import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import type { Permission } from "korvessa-schema/models/permissions/permission";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Action, LabelRole } from "korvessa-utilities/constants/permissions";

type RoleSpec = string | LabelRole;

/** A rule as lists of rules write it: with the names of its roles, or the labels that stand for them. */
export type RuleSpec = Omit<
  Permission,
  "source" | "target" | "on" | "sourceIds" | "targetIds" | "onId" | "can" | "cannot"
> &
  Readonly<{
    source: RoleSpec | readonly RoleSpec[];
    target: RoleSpec | readonly RoleSpec[];
    on?: string | undefined;
    can?: readonly Action[] | undefined;
    cannot?: readonly Action[] | undefined;
  }>;

function roleIdOf(spec: RoleSpec, communityId: string): string {
  const roles = getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES);
  if (typeof spec === "string") return roles.findOrCreateByNameOrLabel(spec, communityId);
  const { labelId, labelName, collectionName } = spec;
  const labels = getCollection(COLLECTIONS_NAMES.LABELS);
  const named = { communityId, name: labelName, ...(collectionName && { collectionName }) };
  const id = labelId ?? (labelName ? labels.findOne(named)?._id : undefined);
  if (!id) throw new Error(`There is no label for the role ${JSON.stringify(spec)}`);
  return roles.findOrCreate({ communityId, labelId: id });
}

/** The rule with the ids of its roles. Those that are missing are created. */
export function documentOf({ source, target, on, can, cannot, ...rule }: RuleSpec): Permission {
  const { communityId } = rule;
  const idsOf = (specs: RoleSpec | readonly RoleSpec[]): string[] => [
    ...new Set([specs].flat().map((spec) => roleIdOf(spec, communityId))),
  ];
  return {
    ...rule,
    ...(can && { can: [...can] }),
    ...(cannot && { cannot: [...cannot] }),
    sourceIds: idsOf(source),
    targetIds: idsOf(target),
    ...(on && { onId: roleIdOf(on, communityId) }),
  };
}

/** What two equal rules have in common besides their actions and roles. What one lacks, the other lacks too. */
const settingsOf = ({ communityId, group, when, onId, ...rule }: Permission): Selector => ({
  communityId,
  group: group ?? null,
  when: when ?? null,
  onId: onId ?? null,
  systemAttribute: rule.systemAttribute ?? null,
  autoUpdateSource: rule.autoUpdateSource ?? null,
  autoUpdateTarget: rule.autoUpdateTarget ?? null,
});

/** Finds what an administrator has made of a rule. The sides to which labels are added may differ by these. */
export const customizedRule = (rule: Permission): Selector => ({
  ...settingsOf(rule),
  ...(!rule.autoUpdateSource && { sourceIds: { $all: rule.sourceIds } }),
  ...(!rule.autoUpdateTarget && { targetIds: { $all: rule.targetIds } }),
  $or: [{ isCustom: true }, { customRemovedAt: { $ne: null } }],
});

export const sameRule = (rule: Permission): Selector => ({
  ...settingsOf(rule),
  can: rule.can ?? null,
  cannot: rule.cannot ?? null,
  sourceIds: rule.sourceIds,
  targetIds: rule.targetIds,
});

/*
 * Writes the permission rules of a community from a rule set and, if asked, first removes old
 * ones. Rules are worked out before anything is touched, and removal and creation then happen in
 * one atomic step.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Selector } from "korvessa-platform/documents/types";
import type { RuleSet } from "korvessa-collections/collections/communities/data-creators/defaults/permissions/helpers";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { table, type ValueOf } from "korvessa-utilities/constants/table";

/** What goes before a community gets new rules: all, or all that no administrator has touched. */
export const REMOVE_MODES = table({ RESET: "reset", CLEAR: "clear" });

type RemoveMode = ValueOf<typeof REMOVE_MODES>;

/**
 * Added to the communityId in the removal: RESET narrows nothing, while CLEAR spares rules that
 * are custom or have a customRemovedAt.
 */
const REMOVED: Readonly<Record<RemoveMode, Selector>> = {
  [REMOVE_MODES.RESET]: {},
  [REMOVE_MODES.CLEAR]: { isCustom: { $ne: true }, customRemovedAt: null },
};

/** Gives a community its rules, all or none of them. */
export default function createPermissions(
  communityId: string,
  ruleSet?: RuleSet,
  { removeMode }: Readonly<{ removeMode?: RemoveMode }> = {},
): void {
  const rules = ruleSet?.(communityId) ?? [];
  // Comes before the removal, so without new rules the old ones stay, even with RESET.
  if (rules.length === 0) return;
  const permissions = getCollection(COLLECTIONS_NAMES.PERMISSIONS);
  atomic(() => {
    // Without a mode nothing is removed and the new rules are added to those already there.
    if (removeMode) permissions.remove({ communityId, ...REMOVED[removeMode] });
    logObjectCreation("creating permissions", { communityId, removeMode });
    for (const rule of rules) {
      // Labels may yield no roles, which leaves a side as an empty list; such a rule is skipped. A
      // side that is a single role is not a list and passes.
      const isEmpty = [rule.source, rule.target].some((roles) => Array.isArray(roles) && roles.length === 0);
      if (!isEmpty) permissions.createWithRoles({ ...rule, communityId });
    }
  });
}

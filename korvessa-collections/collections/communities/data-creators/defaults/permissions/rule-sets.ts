import type { RuleSet } from "korvessa-collections/collections/communities/data-creators/defaults/permissions/helpers";
import privatePermissions from "korvessa-collections/collections/communities/data-creators/defaults/permissions/private";
import publicPermissions from "korvessa-collections/collections/communities/data-creators/defaults/permissions/public";
import semiPrivatePermissions from "korvessa-collections/collections/communities/data-creators/defaults/permissions/semi-private";
import { PERMISSIONS_MODES, type PermissionsMode } from "korvessa-utilities/constants/permission-modes";

/** The rules of a community, as open as its mode says. */
export const RULE_SETS: Readonly<Record<PermissionsMode, RuleSet>> = {
  [PERMISSIONS_MODES.PRIVATE]: privatePermissions,
  [PERMISSIONS_MODES.PUBLIC]: publicPermissions,
  [PERMISSIONS_MODES.SEMI_PRIVATE]: semiPrivatePermissions,
};

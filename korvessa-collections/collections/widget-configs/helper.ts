import type { RoleName } from "korvessa-collections/collections/permissions/access-roles";
import { TARGET_ROLES, WIDGET_MODES } from "korvessa-utilities/constants/permissions";

/** As what permissions speak of a widget. One that everybody may see who sees the page has no role. */
export function getCustomRoleNames(
  { _mode = WIDGET_MODES.DEFAULT }: Readonly<{ _mode?: unknown }>,
  customRoleNames: readonly RoleName[] = [],
): RoleName[] {
  if (_mode === WIDGET_MODES.PRIVATE) return [TARGET_ROLES.WIDGET_PRIVATE];
  return _mode === WIDGET_MODES.CUSTOM ? [...customRoleNames] : [];
}

import type { ListAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";

/** Administrators can search in more than members. */
export const canFilter = ({ isAdminFilterable, isFilterable }: ListAttribute): boolean =>
  Boolean(isAdmin ? isAdminFilterable : isFilterable);

/** Whether the bar has a line for an attribute. */
export const isListed = (attribute: ListAttribute): boolean =>
  canFilter(attribute) || Boolean(attribute.isSortable);

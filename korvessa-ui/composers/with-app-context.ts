import { withIsWithinPreview } from "korvessa-ui/composers/with-is-within-preview";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { isApp } from "korvessa-utilities/lib/app/is-app";
import { isSupervisor } from "korvessa-utilities/lib/supervisor/is-supervisor";

/** Adds which site this is, and whether the view is part of a preview in it. */
export const withAppContext = compose(
  withIsWithinPreview,
  adds("withAppContext", ({ isPreview }: Readonly<{ isPreview: boolean }>) => ({
    isSupervisor,
    isAdmin,
    isApp,
    isAppOrPreview: isApp || isPreview,
    isAdminAndNotPreview: isAdmin && !isPreview,
    isAdminAndPreview: isAdmin && isPreview,
  })),
);

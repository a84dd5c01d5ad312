import { AdminBarContext } from "korvessa-ui/contexts/admin-bar";
import type { RouteParams } from "korvessa-ui/router/routes";
import { lazy, Suspense } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

/** Few people administer an event: others do without this code. */
const AdminNavContainer = lazy(() => import("imports/ui/admin-nav/admin-nav-container"));

export type OnAdministeredPage = Readonly<{
  pageId?: string | undefined;
  routeParams: RouteParams;
  /** False leaves the bar out. The view stays the same one when that changes. */
  hasAdminNav?: boolean;
}>;

/** Puts the administrators' bar above a view. */
export const withAdminNav =
  <Props extends object>(View: ComponentType<Props>): ComponentType<Props & OnAdministeredPage> =>
  (props) => (
    <>
      {props.hasAdminNav !== false && (
        <Suspense>
          <AdminNavContainer pageId={props.pageId} routeParams={props.routeParams} />
        </Suspense>
      )}
      <AdminBarContext value={props.hasAdminNav !== false}>
        <View {...props} />
      </AdminBarContext>
    </>
  );

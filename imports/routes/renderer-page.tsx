import { useStoredPage } from "imports/routes/use-stored-page";
import { RenderSiteWithAdminNav } from "imports/ui/page/render-site-with-admin-nav";
import type { PageProps } from "korvessa-ui/router/routes";
import { lazy } from "korvessa-vendor/react";

const WidgetsPage = lazy(() => import("imports/routes/widgets-page"));

function OwnPage({ pathname, routeParams }: Pick<PageProps, "pathname" | "routeParams">) {
  const stored = useStoredPage(pathname);
  return stored ? <WidgetsPage {...stored} routeParams={routeParams} /> : null;
}

/** Shows the community's page of a route. The outermost route draws it: those inside it only name the page. */
export function RendererPage({ pathname, routeParams, systemPageType, children }: PageProps) {
  if (systemPageType || (!children && "rest" in routeParams)) return null;
  return (
    <RenderSiteWithAdminNav>
      <OwnPage pathname={pathname} routeParams={routeParams} />
    </RenderSiteWithAdminNav>
  );
}

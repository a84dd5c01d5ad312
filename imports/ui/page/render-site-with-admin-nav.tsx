/*
 * Gathers what the site needs to know about the current address and decides whether the
 * administrators' bar goes with it. The community and the path lead to the page, and the page's
 * own setting then takes part in that decision. Everything is handed down to Site as props.
 */
import { withAdminNav } from "imports/ui/admin-nav/with-admin-nav";
import { RenderSite } from "imports/ui/page/render-site";
import { useCurrentPage } from "imports/ui/page/use-current-page";
import { withDeviceData } from "korvessa-ui/composers/with-device-data/with-device-data";
import { withIsAdmin } from "korvessa-ui/composers/with-is-admin";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useRouteParams } from "korvessa-ui/hooks/use-route-params";
import { selectPathname } from "korvessa-ui/router/select-pathname";
import { compose } from "korvessa-ui/util/compose/composer";
import type { PropsWithChildren } from "korvessa-vendor/react";
import { useSelector } from "korvessa-vendor/react-redux";

/**
 * Made once, outside the component: wrapping during a drawing would yield a new component type
 * each time and remount the whole site.
 */
const Site = withAdminNav(RenderSite);

type Props = PropsWithChildren<
  Readonly<{
    forcedHideAdminNav?: boolean;
    isMobile: boolean;
    isAdmin: boolean;
    isKorvessaAdmin: boolean;
  }>
>;

/** The site, with the administrators' bar for those who have the rights and the room for it. */
export const RenderSiteWithAdminNav = compose(
  withIsAdmin,
  withDeviceData({ name: "RenderSiteWithAdminNav" }),
)(({ forcedHideAdminNav, isMobile, isAdmin, isKorvessaAdmin, children }: Props) => {
  const community = useCommunity();
  const pathname = useSelector(selectPathname);
  const routeParams = useRouteParams();
  const page = useCurrentPage(community?._id, pathname);
  // A single reason to hide outweighs the rights, so an administrator on a mobile device gets
  // false. While the page is undefined it gives no reason to hide.
  const isShown = !forcedHideAdminNav && !page?.isHideAdminNav && !isMobile && (isAdmin || isKorvessaAdmin);
  return (
    <Site
      community={community}
      page={page}
      pageId={page?._id}
      hasAdminNav={isShown}
      routeParams={routeParams}
      location={{ pathname }}
    >
      {children}
    </Site>
  );
});

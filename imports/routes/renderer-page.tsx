import { useStoredPage } from "imports/routes/use-stored-page";
import { pages } from "imports/ui/first-screens/pages";
import { RenderSiteWithAdminNav } from "imports/ui/page/render-site-with-admin-nav";
import type { PageProps } from "korvessa-ui/router/routes";
import { mapValues } from "korvessa-vendor/lodash";
import { lazy } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";

const screens = mapValues(pages, (load) => load && lazy(load));
const WidgetsPage = lazy(() => import("imports/routes/widgets-page"));
const PlainFrame = lazy(() => import("imports/ui/first-screens/plain-frame"));

type OwnPageProps = Pick<PageProps, "routeParams"> & Readonly<{ isHome: boolean; plainScreen: ReactNode }>;

/** What the community has built for the address. Some pages still have a plain screen as their content. */
function OwnPage({ isHome, plainScreen, routeParams }: OwnPageProps) {
  const stored = useStoredPage();
  const content = <PlainFrame>{plainScreen}</PlainFrame>;
  if (!stored) return content;
  const systemPageType = stored.page?.systemPageType;
  const hasPlainScreen = isHome || Boolean(systemPageType && systemPageType in pages);
  return <WidgetsPage {...stored} {...{ hasPlainScreen, plainScreen: content, routeParams }} />;
}

/** Shows the community's page of a route. Pages of deeper routes are its content. */
export function RendererPage(props: PageProps) {
  const { routeParams, systemPageType, children } = props;
  if (systemPageType || (!children && "rest" in routeParams)) {
    const Screen = systemPageType && screens[systemPageType];
    return Screen ? <Screen {...props} /> : null;
  }
  const isHome = !children;
  return (
    <RenderSiteWithAdminNav routeParams={routeParams}>
      <OwnPage
        isHome={isHome}
        routeParams={routeParams}
        plainScreen={isHome && screens.home ? <screens.home {...props} /> : children}
      />
    </RenderSiteWithAdminNav>
  );
}

export default RendererPage;

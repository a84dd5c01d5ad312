import type { PageTable } from "imports/routes/page-table";
import { Ready } from "imports/routes/ready";
import { useStoredPage } from "imports/routes/use-stored-page";
import { pages } from "imports/ui/first-screens/pages";
import { RenderSiteWithAdminNav } from "imports/ui/page/render-site-with-admin-nav";
import type { PageProps } from "korvessa-ui/router/routes";
import { mapValues } from "korvessa-vendor/lodash";
import { lazy } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";

type PageName = keyof PageTable;

const Missing = () => <p>This page does not exist.</p>;

const screens = mapValues(pages, (load) => load && lazy(load));
const WidgetsPage = lazy(() => import("imports/routes/widgets-page"));

/** Which entry of the table shows a route's page. The one around other pages is the layout. */
function nameOf({ systemPageType, routeParams, children }: PageProps): PageName {
  if (systemPageType) return systemPageType;
  if (children) return "layout";
  return "rest" in routeParams ? "unknown" : "home";
}

type OwnPageProps = Pick<PageProps, "routeParams"> & Readonly<{ isHome: boolean; plainScreen: ReactNode }>;

/** What the community has built for the address takes the place of the plain screen. */
function OwnPage({ isHome, plainScreen, routeParams }: OwnPageProps) {
  const stored = useStoredPage();
  if (!stored) return plainScreen;
  const systemPageType = stored.page?.systemPageType;
  const hasPlainScreen = isHome || Boolean(systemPageType && systemPageType in pages);
  return <WidgetsPage {...stored} {...{ hasPlainScreen, plainScreen, routeParams }} />;
}

/** Shows the community's page of a route, with the pages of deeper routes as its content. */
export function RendererPage(props: PageProps) {
  const { routeParams, children } = props;
  const name = nameOf(props);
  const Page = screens[name] ?? screens.unknown ?? Missing;
  const shown = (
    <>
      {name === "layout" && !pages.layout ? children : <Page {...props} />}
      <Ready />
    </>
  );
  if (name !== "layout" && name !== "home") return shown;
  return (
    <RenderSiteWithAdminNav routeParams={routeParams}>
      <OwnPage
        isHome={name === "home"}
        routeParams={routeParams}
        plainScreen={<div id="main-content-div">{shown}</div>}
      />
    </RenderSiteWithAdminNav>
  );
}

export default RendererPage;

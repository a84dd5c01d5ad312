import { pages } from "imports/ui/first-screens/pages";
import type { PageTable } from "imports/routes/page-table";
import { RenderSiteWithAdminNav } from "imports/ui/page/render-site-with-admin-nav";
import type { PageProps } from "korvessa-ui/router/routes";
import { appReady } from "korvessa-utilities/common/app-ready";
import { mapValues } from "korvessa-vendor/lodash";
import { lazy, useEffect } from "korvessa-vendor/react";

type PageName = keyof PageTable;

let isReady = false;

/** Says that the first page is there, in the place of the one that came without scripts. */
function Ready() {
  useEffect(() => {
    if (isReady) return;
    isReady = true;
    globalThis.prerenderReady = true;
    appReady({ callerName: "renderer-page" });
  }, []);
  return null;
}

const Missing = () => <p>This page does not exist.</p>;

const screens = mapValues(pages, (load) => load && lazy(load));

/** Which entry of the table shows a route's page. The one around other pages is the layout. */
function nameOf({ systemPageType, routeParams, children }: PageProps): PageName {
  if (systemPageType) return systemPageType;
  if (children) return "layout";
  return "rest" in routeParams ? "unknown" : "home";
}

/** Shows the community's page of a route, with the pages of deeper routes as its content. */
export function RendererPage(props: PageProps) {
  const name = nameOf(props);
  const Page = screens[name] ?? screens.unknown ?? Missing;
  const shown = (
    <>
      {name === "layout" && !pages.layout ? props.children : <Page {...props} />}
      <Ready />
    </>
  );
  const isOutermost = name === "layout" || name === "home";
  return isOutermost ? (
    <RenderSiteWithAdminNav routeParams={props.routeParams}>{shown}</RenderSiteWithAdminNav>
  ) : (
    shown
  );
}

export default RendererPage;

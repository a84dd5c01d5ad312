import store from "imports/ui/store";
import AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { visitSite } from "korvessa-ui/hooks/testing/event-site";
import { openPage } from "korvessa-ui/testing";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { afterAll } from "vitest";

/** A page of the running example site, as the application draws its widgets there. It is left after the file's tests. */
export async function openSitePage() {
  const site = await visitSite();
  const { close, ...opened } = openPage(store);
  afterAll(() => {
    close();
    return site.leave();
  });
  window.appRouter = AppRouter.create({ store });
  subscribe("extraInitialData", {});
  return { site, ...opened };
}

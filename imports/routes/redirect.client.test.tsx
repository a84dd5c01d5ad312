/*
 * Checks where Redirect leaves a visitor whose link names an unknown community: at home without an
 * earlier page, otherwise on the page before. Both cases share one store, so the second goes on
 * from the history of the first.
 */
import { Redirect } from "imports/routes/redirect";
import store from "imports/ui/store";
import AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { visitSite } from "korvessa-ui/hooks/testing/event-site";
import { push, replace } from "korvessa-ui/router/actions";
import { openPage, settle } from "korvessa-ui/testing";
import { afterAll, expect, test, vi } from "vitest";

const site = await visitSite();
afterAll(site.leave);
vi.spyOn(console, "error").mockReturnValue(undefined);
window.appRouter = AppRouter.create({ store });

const pathname = () => store.getState().routing.locationBeforeTransitions?.pathname;

test("a link into a community that is not there leads back, or home from a new window", async () => {
  const routeParams = { communityId: "nobodyNobody23456" };
  const address = `/redirect/${routeParams.communityId}`;
  const open = async (left: string) => {
    const { draw, close } = openPage(store);
    draw(<Redirect pathname={address} routeParams={routeParams} />);
    await vi.waitFor(() => expect(pathname()).toBe(left));
    close();
  };
  // Replacing adds no entry to the history, so there is nothing to go back to.
  settle(() => store.dispatch(replace(address)));
  await open("/");
  // Now "/meetings" lies behind the link's address, and going back leads there.
  for (const path of ["/meetings", address]) settle(() => store.dispatch(push(path)));
  await open("/meetings");
});

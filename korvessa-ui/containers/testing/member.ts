import store from "imports/ui/store";
import { getCollection } from "korvessa-platform/collection/registry";
import { showsOf } from "korvessa-ui/containers/testing/drawn";
import { visitEvent } from "korvessa-ui/containers/testing/event-site";
import { openPage } from "korvessa-ui/testing";
import { afterAll } from "vitest";

/** The event's site with a page to draw on. Both end with the test file. */
export async function visitWithPage() {
  const event = await visitEvent();
  const page = openPage(store);
  afterAll(() => {
    page.close();
    event.leave();
  });
  return { ...event, page, show: showsOf(event, page) };
}

/** The event's site as member A sees it, with a page to draw on. */
export async function visitAsMember() {
  const { id, signInAs, page, show } = await visitWithPage();
  await signInAs("A");
  const communityId = id("communityId");
  getCollection("communities").table.insert({ _id: communityId });
  store.dispatch({ type: "AUTH_SET_SCOPE", payload: { communityId } });
  store.dispatch({ type: "AUTH_INIT", payload: { loggedIn: true, personId: id("person A") } });
  return { id, page, show, communityId };
}

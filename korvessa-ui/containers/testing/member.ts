import store from "imports/ui/store";
import { getCollection } from "korvessa-platform/collection/registry";
import { showsOf } from "korvessa-ui/containers/testing/drawn";
import { visitEvent } from "korvessa-ui/containers/testing/event-site";
import { openPage } from "korvessa-ui/testing";
import { afterAll } from "vitest";

/** The event's site as member A sees it, with a page to draw on. All of it ends with the test file. */
export async function visitAsMember() {
  const event = await visitEvent();
  await event.signInAs("A");
  const page = openPage(store);
  afterAll(() => {
    page.close();
    event.leave();
  });
  const communityId = event.id("communityId");
  getCollection("communities").table.insert({ _id: communityId });
  store.dispatch({ type: "AUTH_SET_SCOPE", payload: { communityId } });
  store.dispatch({ type: "AUTH_INIT", payload: { loggedIn: true, personId: event.id("person A") } });
  return { id: event.id, page, show: showsOf(event, page), communityId };
}

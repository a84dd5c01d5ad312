/*
 * Checks where the redirect leaves a member before and after the server has sent their profile.
 * Each case sets the address, optionally stores a preloaded profile, draws once, plays the
 * server's messages into the collection and draws again. The two paths read from the store are
 * compared with the expected pair.
 */
import { withRegistrationRedirect } from "imports/ui/page/with-registration-redirect";
import store from "imports/ui/store";
import "korvessa-collections/collections";
import { Cache } from "korvessa-platform/cache/cache";
import { defaultConnection } from "korvessa-platform/client/default";
import { getCollection } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { push } from "korvessa-ui/router/actions";
import { openPage, settle } from "korvessa-ui/testing";
import { keepPreloaded, replacingPreloaded } from "korvessa-utilities/lib/fast-methods/preloaded";
import { setOnline } from "korvessa-utilities/lib/offline/offline";
import { expect, test, vi } from "vitest";

const MEMBER = { communityId: "c1", personId: "p1" };
/**
 * Without firstRegisteredAt a membership counts as still to register.
 */
const NEW = {};
const REGISTERED = { firstRegisteredAt: new Date(5) };

const pathname = () => store.getState().routing.locationBeforeTransitions?.pathname;

// Columns: title, membership kept by the device, membership sent by the server, and the paths
// before and after. With NEW kept and NEW sent, the first drawing stays on /meetings because a
// preloaded profile is not trusted yet; the second goes to /registration.
test.each([
  ["is new", undefined, NEW, ["/meetings", "/registration"]],
  ["has registered", undefined, REGISTERED, ["/meetings", "/meetings"]],
  ["has registered since the device kept their profile", NEW, REGISTERED, ["/meetings", "/meetings"]],
  ["is as new as the device says", NEW, NEW, ["/meetings", "/registration"]],
  ["wants to sign out again", undefined, NEW, ["/logout", "/logout"]],
  ["comes to choose a password", undefined, NEW, ["/recover-password", "/recover-password"]],
])("who %s is led where they belong once the server has said so", (_, kept, sent, expected) => {
  // The expected path before the answer is also the starting address.
  const [start = ""] = expected;
  const cache = new Cache();
  keepDocumentsIn(cache);
  setOnline(true);
  // The redirect does nothing without a connection, so the status has to say connected.
  vi.spyOn(defaultConnection(), "status").mockReturnValue({
    status: "connected",
    connected: true,
    retryCount: 0,
  });
  // The store is shared by the cases, so each one must first leave the address where the last one
  // ended.
  settle(() => store.dispatch(push(start)));
  if (kept) keepPreloaded({ "people-profiles": [{ _id: "profile", ...MEMBER, membership: kept }] });
  const View = withRegistrationRedirect()(() => null);
  const { draw, close } = openPage(store);
  // Reads the profile anew on each call, because a changed profile prop is what makes the
  // redirect's effect run again.
  const look = () => {
    const profile = getCollection("people-profiles").findOne(MEMBER);
    draw(<View {...MEMBER} location={{ pathname: start }} profile={profile} />);
    return pathname();
  };
  const before = look();
  // The server's answer replaces the preloaded records, after which the profile no longer counts
  // as preloaded.
  const profiles = replacingPreloaded(cache.replicas).open("people-profiles");
  profiles.begin(1, false);
  profiles.message({ msg: "added", id: "profile", fields: { ...MEMBER, membership: sent } });
  profiles.end();
  // The second look must come after the messages, so it is called here while the first result was
  // stored earlier.
  expect([before, look()]).toEqual(expected);
  close();
});

/*
 * Checks the composers and contexts that tell a view where it is: community, store state, preview,
 * connection and signed-in person. Each test opens a page, draws a small view, changes the store
 * or the collections inside settle and reads the text or the props that come out. The store and
 * the collections are shared and not emptied between tests, so the order counts: the second test
 * needs the community inserted by the first, and the sign-in test needs the community id that the
 * third leaves in the store.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import { CommunitiesCollection } from "korvessa-collections/collections/communities/communities";
import { PeopleCollection } from "korvessa-collections/collections/people/people";
import { PeopleProfileCollection } from "korvessa-collections/collections/people/profiles";
import "korvessa-collections/collections/users/users";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { CurrentPerson, CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import { withAppContext } from "korvessa-ui/composers/with-app-context";
import { withDataByContext } from "korvessa-ui/composers/with-data-by-context";
import { withIsConnected } from "korvessa-ui/composers/with-is-connected";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import { CommunityContextProvider } from "korvessa-ui/contexts/community";
import type { Community } from "korvessa-ui/contexts/community";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { PreviewContext } from "korvessa-ui/contexts/preview";
import { ScopeProvider } from "korvessa-ui/contexts/scope";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import type { RouteParams } from "korvessa-ui/router/routes";
import type { StoreState } from "korvessa-ui/store-state";
import { openPage, settle } from "korvessa-ui/testing";
import { adds } from "korvessa-ui/util/compose/composer";
import { textOf } from "korvessa-utilities/common/operation";
import { removeCookieScope, setCookieScope } from "korvessa-utilities/lib/scope/client-scope";
import { expect, test, vi } from "vitest";

openCache();

const [first, second] = ["firstCommunity234", "secondCommunity23"];
/**
 * Inserts a community as if it had just been received. Going through settle lets the assertion on
 * the next line see the outcome.
 */
const arrives = (_id: string, name: string): void =>
  settle(() => CommunitiesCollection.table.insert({ _id, name }));
/**
 * Changes the community in the store only; the scope cookie is a separate source, set by visit
 * further down.
 */
const open = (communityId: string): void =>
  settle(() => store.dispatch({ type: "AUTH_SET_SCOPE", payload: { communityId } }));

test("a view waits for the community of the store, whatever its parent says", () => {
  // Keeps the expected warning out of the output and records it for the check below.
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  const Name = communityAware({ callerName: "Header" })(
    ({ community, title }: Readonly<{ community: Community; title: string }>) => (
      <p>
        {title}
        {community.name}
      </p>
    ),
  );
  const { page, draw, close } = openPage(store);
  open(first);
  // The parent names the second community while the store names the first. The warning must speak
  // of the first, and its arrival alone must fill the view.
  draw(<Name title="At " {...{ communityId: second }} />);
  expect(page.textContent).toBe("");
  expect(warn.mock.calls.flat().join()).toContain(
    `communityAware from Header is blocking the render because it does not have a community ${first} yet`,
  );
  arrives(first, "First");
  expect(page.textContent).toBe("At First");
  close();
  warn.mockRestore();
});

test("pages keep the last community until that of a new scope has come", () => {
  const Name = () => <>{useCommunity()?.name ?? "none"}</>;
  const { page, draw, close } = openPage();
  // Sets the cookie before drawing, since the scope has to be in place when the provider renders.
  const visit = (communityId: string): void => {
    setCookieScope({ communityId });
    draw(
      <ScopeProvider>
        <CommunityContextProvider>
          <Name />
        </CommunityContextProvider>
      </ScopeProvider>,
    );
  };
  visit(first);
  // The second community is not in the collection yet, so the text must remain "First" and not
  // fall back to "none".
  visit(second);
  expect(page.textContent).toBe("First");
  arrives(second, "Second");
  expect(page.textContent).toBe("Second");
  // Otherwise the scope would carry over into the tests that follow.
  removeCookieScope();
  close();
});

test("a view is drawn again only when its part of the store has other content", () => {
  let drawings = 0;
  // The mapper builds a new array on every call, so comparing by identity would redraw the view
  // after each action.
  const Lists = withReduxConnect(({ flashes }: StoreState) => ({
    flashes: flashes.get("flashes").toArray(),
    joined: store.getState().zoom.get("joined"),
  }))(({ joined }: Readonly<{ joined: string | null }>) => {
    drawings++;
    return <>{joined}</>;
  });
  const { page, draw, close } = openPage(store);
  draw(<Lists />);
  // The store changes, but only in its auth part. The new flashes array has the same content, so
  // the count must stay at 1.
  open(second);
  expect(drawings).toBe(1);
  // Now a mapped value differs, which must cause exactly one more drawing.
  settle(() => store.dispatch({ type: "SET_JOINED", payload: { meetingId: "m1" } }));
  expect([page.textContent, drawings]).toEqual(["m1", 2]);
  close();
});

type Shown = Readonly<{ isPreview: boolean; isConnected: boolean; isAdminAndPreview: boolean }>;

// The third row passes isPreview as a prop inside a preview: the prop wins over the context.
test.each([
  ["outside a preview", false, {}, false],
  ["inside one", true, {}, true],
  ["inside one, told that it is not", true, { isPreview: false }, false],
] as const)("%s a view knows where it is", (_, isWithin, props, isPreview) => {
  // The expected array has one entry, so the check also proves that the view was drawn just once.
  const seen: Shown[] = [];
  const View = withIsConnected()(withAppContext((shown: Shown) => void seen.push(shown)));
  const { draw, close } = openPage();
  // The two contexts get opposite values, so mixing them up would fail in every row.
  draw(
    <PreviewContext value={isWithin}>
      <OfflineContext value={!isWithin}>
        <View {...props} />
      </OfflineContext>
    </PreviewContext>,
  );
  expect(seen).toMatchObject([{ isPreview, isConnected: !isWithin, isAdminAndPreview: false }]);
  close();
});

type Data = Readonly<{ text: string }>;
type OnPage = Readonly<{ meetingId?: string; routeParams?: RouteParams }>;

test.each([
  ["a preview of nothing certain has data made up", true, undefined, "made up"],
  ["a preview of a record has that record", true, "m1", "m1 m1"],
  ["a page has what its address names", false, undefined, "m2"],
])("%s", (_, isWithin, resourceId, expected) => {
  const madeUp = adds("madeUp", (): Data => ({ text: "made up" }));
  // Joins the id given as a prop and the one from the route, which shows where each came from. "m1
  // m1" means that the previewed record replaced the address's m2 in both places.
  const stored = adds("stored", ({ meetingId, routeParams }: OnPage): Data => ({
    text: [meetingId, routeParams?.["meetingId"]].filter(Boolean).join(" "),
  }));
  // Without a resourceId the key is left out altogether, which is the case that calls for made-up
  // data.
  const preview = { mode: "desktop", ...(resourceId && { resourceId }) };
  // A copy of the store whose getState adds the preview, so the shared store stays as it was for
  // other tests.
  const editor = { ...store, getState: () => ({ ...store.getState(), ...(isWithin && { preview }) }) };
  const Text = withDataByContext(madeUp, stored)(({ text }: Data) => <>{text}</>);
  const { page, draw, close } = openPage(editor);
  draw(
    <PreviewContext value={isWithin}>
      <Text page={{ systemPageType: "MEETING_DETAILS" }} routeParams={{ meetingId: "m2" }} />
    </PreviewContext>,
  );
  expect(page.textContent).toBe(expected);
  close();
});

test("a view knows the signed-in person as soon as they are there, and never waits for them", () => {
  // Joining turns undefined into nothing, so "false,," means not signed in, no person and no
  // profile.
  const Greeting = currentPersonAware()(({ person, profile, isLoggedIn }: Greeted) => (
    <>{[isLoggedIn, person?._id, textOf(profile, "_id")].join()}</>
  ));
  const { page, draw, close } = openPage(store);
  // Without a personId this signs out, because loggedIn follows from it.
  const signIn = (personId: string | undefined): void =>
    settle(() => store.dispatch({ type: "AUTH_INIT", payload: { loggedIn: Boolean(personId), personId } }));
  draw(<Greeting />);
  expect(page.textContent).toBe("false,,");
  // The store knows the person but the collection does not yet, so an anonymous one fills the
  // place and there is no profile.
  signIn("ada");
  expect(page.textContent).toBe("true,anonymousvisitor2,");
  // The profile belongs to the second community, the one in the store at this point; with another
  // communityId it would not be found.
  settle(() => {
    PeopleCollection.table.insert({ _id: "ada", userId: "u1", accountId: "a1" });
    PeopleProfileCollection.table.insert({ _id: "member", personId: "ada", communityId: second });
  });
  expect(page.textContent).toBe("true,ada,member");
  signIn(undefined);
  expect(page.textContent).toBe("false,,");
  close();
});

type Greeted = Readonly<{ isLoggedIn: boolean; person?: CurrentPerson; profile?: CurrentProfile }>;

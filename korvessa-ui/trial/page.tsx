/*
 * Starts the application's routing, store, texts and contexts in a browser without a server.
 * Documents are inserted into the local tables first, then the community is set as the scope, and
 * then the routes are rendered. The home page offers buttons that change the path, show and close
 * flashes, or scroll, each through the router or the store. The two detail pages are loaded when
 * their route is first rendered.
 */
import { openCache } from "imports/startup/client/open-cache";
import store, { history } from "imports/ui/store";
import "korvessa-collections/collections/communities/communities";
import { bringCollection } from "korvessa-collections/collections/on-demand";
import "korvessa-collections/collections/people/people";
import "korvessa-collections/collections/people/profiles";
import "korvessa-collections/collections/terms";
import "korvessa-collections/collections/users/users";
import { getCollection, loadCollectionsBy } from "korvessa-platform/collection/registry";
import { currentTables } from "korvessa-platform/collection/tables";
import { close, show } from "korvessa-ui/actions/flashes";
import { EnhancedRouter } from "korvessa-ui/components/shared/enhanced-router";
import { scrollStart } from "korvessa-ui/composers/scroll-target/actions";
import scrollTarget from "korvessa-ui/composers/scroll-target/scroll-target";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import { CommunityContextProvider } from "korvessa-ui/contexts/community";
import { ScopeProvider } from "korvessa-ui/contexts/scope";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { useDeviceData } from "korvessa-ui/hooks/use-device-data";
import { CustomIntlProvider } from "korvessa-ui/i18n/custom-intl-provider";
import type { PageProps, Route } from "korvessa-ui/router/routes";
import { FLASH_ALERT, FLASH_SUCCESS } from "korvessa-utilities/constants/flashes";
import { setOnline } from "korvessa-utilities/lib/offline/offline";
import { lazy, Suspense } from "korvessa-vendor/react";
import { createRoot } from "korvessa-vendor/react-dom/client";
import { FormattedMessage } from "korvessa-vendor/react-intl";
import { Provider } from "korvessa-vendor/react-redux";

/** A page of the application's own kind, without a server: its documents are put into the browser's cache here. */
const COMMUNITY = "triedCommunity234";
openCache();
// There is no server to answer, so the application is told that it is offline before any data is
// read.
setOnline(false);
// Given before the first render, because the collection of the meetings is not imported here and
// has to be brought when a page asks for it.
loadCollectionsBy(bringCollection);
getCollection("communities").table.insert({ _id: COMMUNITY, name: "Trial" });
// Shares its key with the message id in Home's heading, whose default text is "Attendees"; a
// heading with "Guests" shows that the term was used.
getCollection("terms").table.insert({ _id: "t", locale: "en", key: "attendees", term: "Guests" });
// The personId is the one in the path that Home's first button opens; the two have to stay equal.
getCollection("people-profiles").table.insert({
  _id: "profile",
  personId: "triedPerson234567",
  communityId: COMMUNITY,
  firstName: "Ada",
  lastName: "Lovelace",
});
// Goes to the table directly instead of through getCollection, as no import above loads the
// meetings.
currentTables().open("meetings").insert({ _id: "meeting", communityId: COMMUNITY, name: "Opening" });
// The scope names the same community as the documents above, so that they belong to what the pages
// show.
store.dispatch({ type: "AUTH_SET_SCOPE", payload: { communityId: COMMUNITY } });

/**
 * The name has to equal the one Home sends with scrollStart. Home puts 3000 pixels of space before
 * it, so that reaching it takes a real scroll.
 */
const Target = scrollTarget({ getName: () => "far" })(() => <p id="far">Far down</p>);

/**
 * Home's style rule colours the card when its min-width attribute holds the word "300px". The
 * operator ~= matches one word in a list parted by spaces, so other widths may stand beside it.
 */
const Card = withElementQueries()(() => <div className="card">Card</div>);

function Home() {
  const appRouter = useAppRouter();
  const { isMobile } = useDeviceData();
  // Returns a handler instead of navigating at once, so it can be called while rendering. Without
  // a router a click does nothing.
  const goTo = (path: string) => () => appRouter?.push(path);
  return (
    <main>
      <h1>
        <FormattedMessage id="attendees" defaultMessage="Attendees" /> {isMobile ? "on a phone" : "at a desk"}
      </h1>
      <button id="person" type="button" onClick={goTo("/people/triedPerson234567")} />
      <button id="meeting" type="button" onClick={goTo("/meetings/meeting")} />
      <input id="typing" />
      <button
        id="save"
        type="button"
        onClick={() => store.dispatch(show("Saved", FLASH_SUCCESS, "one", false, 0))}
      />
      <button
        id="fail"
        type="button"
        onClick={() => store.dispatch(show("", FLASH_ALERT, "one", false, 0))}
      />
      <button id="close" type="button" onClick={() => store.dispatch(close("one"))} />
      <button id="scroll" type="button" onClick={() => store.dispatch(scrollStart({ name: "far" }))} />
      <style>{'.card[min-width~="300px"] { color: rgb(1, 2, 3) }'}</style>
      <Card />
      <div style={{ height: 3000 }} />
      <Target />
    </main>
  );
}

/**
 * Wrapped in lazy, so the module is fetched at the first visit; until then the Suspense in Pages,
 * which has no fallback, shows nothing.
 */
const PersonPage = lazy(() => import("korvessa-ui/trial/person-page"));
const MeetingPage = lazy(() => import("korvessa-ui/trial/meeting-page"));
const Layout = ({ children }: PageProps) => <section id="layout">{children}</section>;

/**
 * Home stands outside Layout, while the detail pages and the catch-all "*" are drawn inside it.
 * The names after the colons are the parameters that the pages receive, so "/meetings/meeting"
 * gives a meetingId of "meeting".
 */
const routes: readonly Route[] = [
  { path: "/", isIndex: true, component: Home },
  {
    component: Layout,
    routes: [
      { path: "/people/:personId", component: PersonPage },
      { path: "/meetings/:meetingId", component: MeetingPage },
      { path: "*", component: () => <p>Unknown</p> },
    ],
  },
];

/**
 * Suspense is outermost, so it also covers anything in the providers that has to wait. The same
 * routes go to withAppRouter and to EnhancedRouter, and have to stay the same list for both.
 */
const Pages = withAppRouter({ routes, store })(() => (
  <Suspense>
    <ScopeProvider>
      <CustomIntlProvider>
        <CommunityContextProvider>
          <EnhancedRouter history={history} routes={routes} />
        </CommunityContextProvider>
      </CustomIntlProvider>
    </ScopeProvider>
  </Suspense>
));

createRoot(document.body.appendChild(document.createElement("div"))).render(
  <Provider store={store}>
    <Pages />
  </Provider>,
);

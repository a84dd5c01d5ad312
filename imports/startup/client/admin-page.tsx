import "imports/startup/client/admin-page.css";
import store from "imports/ui/store";
import { withAutoLogin } from "korvessa-api/api/accounts/composers/with-auto-login";
import { isLoggingIn, logout } from "korvessa-platform/accounts/client";
import { userId as signedInUserId } from "korvessa-platform/accounts/current-user";
import { defaultConnection } from "korvessa-platform/client/default";
import { getCollection } from "korvessa-platform/collection/registry";
import { show } from "korvessa-ui/actions/flashes";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { subscribeInitialData } from "korvessa-ui/util/subscribe-initial-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FLASH_ALERT } from "korvessa-utilities/constants/flashes";
import { useState } from "korvessa-vendor/react";

const CONNECTION_TEXTS = {
  connected: "Connected",
  connecting: "Connecting …",
  failed: "This page is out of date. Please load it again.",
  waiting: "The server cannot be reached. Trying again …",
  offline: "Offline",
} as const;

const describeConnection = (): string => CONNECTION_TEXTS[defaultConnection().status().status];

/** The event of this address, and who looks at it, as far as the server has told. */
function describeVisitor() {
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne({});
  const userId = signedInUserId();
  const person = userId ? getCollection(COLLECTIONS_NAMES.PEOPLE).findOne({ userId }) : undefined;
  const membership = community && person?.profileFor(community._id)?.membership;
  return {
    event: community?.name,
    address: community?.appHost(),
    isKnown: community !== undefined && !isLoggingIn() && (userId === null || person !== undefined),
    name: person?.getFullName().trim() || person?.primaryEmail(),
    isAdministrator: membership?.isAdmin === true || membership?.isKorvessaAdmin === true,
  };
}

const leave = (): void =>
  void logout().catch(() =>
    store.dispatch(show("You could not be signed out. Please try again.", FLASH_ALERT)),
  );

const Elsewhere = () => (
  <p>
    There are no screens for the event’s pages and people here. They are changed on the server, with the
    command <code>npm run manage</code>.
  </p>
);

function Visitor() {
  const { event, address, isKnown, name, isAdministrator } = useTracker(describeVisitor, []);
  if (!isKnown) return <p className="loading">Loading …</p>;
  return (
    <>
      <h1>{event}</h1>
      {name === undefined ? (
        <>
          <p>You are not signed in. Links to this site that come by e-mail do that.</p>
          <Elsewhere />
          <p>
            <a href={address}>Back to the event</a>
          </p>
        </>
      ) : (
        <>
          <p>
            Signed in as <strong>{name}</strong>
          </p>
          <p>{isAdministrator ? "You administer this event." : "You do not administer this event."}</p>
          {isAdministrator && <Elsewhere />}
          <p>
            <a href={address}>Back to the event</a>
          </p>
          <button type="button" onClick={leave}>
            Sign out
          </button>
        </>
      )}
    </>
  );
}

/** What the admin site shows: whose event this is, and who is signed in. Links to it sign people in. */
function Page() {
  useState(subscribeInitialData);
  const connection = useTracker(describeConnection, []);
  const event = useTracker(() => getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne({})?.name, []);
  return (
    <main className="admin-page">
      <title>{event ? `${event}: Admin` : "Korvessa admin"}</title>
      <header>Korvessa admin</header>
      <section>
        <Visitor />
      </section>
      <footer role="status">{connection}</footer>
    </main>
  );
}

export const AdminPage = withAutoLogin({ dispatch: store.dispatch })(Page);

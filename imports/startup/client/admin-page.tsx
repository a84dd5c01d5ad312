/*
 * Shows the admin site: which server commands change the event, who is signed in, and how the
 * connection stands. The page subscribes to the initial data, and `describeVisitor` gathers from
 * the local collections what has arrived so far. Its result is tracked, so the view goes by itself
 * from loading to commands or refusal, and changes again on signing out. The path of the page
 * decides only which command stands on top.
 */
import "imports/startup/client/admin-page.css";
import store from "imports/ui/store";
import { withAutoLogin } from "korvessa-api/api/accounts/composers/with-auto-login";
import { isLoggingIn, logout } from "korvessa-platform/accounts/client";
import { userId as signedInUserId } from "korvessa-platform/accounts/current-user";
import { defaultConnection } from "korvessa-platform/client/default";
import { getCollection } from "korvessa-platform/collection/registry";
import type Community from "korvessa-collections/models/communities/community";
import { show } from "korvessa-ui/actions/flashes";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { subscribeInitialData } from "korvessa-ui/util/subscribe-initial-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ENTITY_PATH } from "korvessa-utilities/constants/entity-path";
import { isDevelopment } from "korvessa-utilities/constants/environments";
import { FLASH_ALERT } from "korvessa-utilities/constants/flashes";
import { without } from "korvessa-vendor/lodash";
import { useState } from "korvessa-vendor/react";

/**
 * The keys are the states a connection can report, and `describeConnection` looks the text up by
 * them.
 */
const CONNECTION_TEXTS = {
  connected: "Connected",
  connecting: "Connecting …",
  failed: "This page is out of date. Please load it again.",
  waiting: "The server cannot be reached. Trying again …",
  offline: "Offline",
} as const;

const describeConnection = (): string => CONNECTION_TEXTS[defaultConnection().status().status];

/** During a trial the event answers at other hosts too, and a visitor who comes from one is signed in there. */
function addressOf(event: Community): string {
  const [address, { referrer }] = [event.appHost(), document];
  // Without a referrer its text is empty and cannot be parsed, so the event's own address is used
  // and `new URL` below does not throw.
  const isTrial = isDevelopment() && URL.canParse(referrer);
  // The same port marks the same event: with both at 3000 the link leads back to the very page the
  // visitor came from, path included.
  return isTrial && new URL(referrer).port === new URL(address).port ? referrer : address;
}

/** The event of this address, and who looks at it, as far as the server has told. */
function describeVisitor() {
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne({});
  const userId = signedInUserId();
  // Nobody is looked up while no user is signed in.
  const person = userId ? getCollection(COLLECTIONS_NAMES.PEOPLE).findOne({ userId }) : undefined;
  const membership = community && person?.profileFor(community._id)?.membership;
  // `isKnown` waits for all parts. With nobody signed in the community is enough, but a signed-in
  // user also needs the person, who may arrive later; until then the page would wrongly treat the
  // user as a stranger. A name of blanks only gives way to the mail address.
  return {
    event: community?.name,
    slug: community?.slug,
    address: community && addressOf(community),
    isKnown: community !== undefined && !isLoggingIn() && (userId === null || person !== undefined),
    name: person?.getFullName().trim() || person?.primaryEmail(),
    isAdministrator: membership?.isAdmin === true || membership?.isKorvessaAdmin === true,
  };
}

/**
 * Nothing follows on success, since the tracked visitor changes by itself; only a failure needs a
 * message.
 */
const leave = (): void =>
  void logout().catch(() =>
    store.dispatch(show("You could not be signed out. Please try again.", FLASH_ALERT)),
  );

type Subject = Readonly<{
  title: string;
  /** What follows the event's name in the command, which stands before it. */
  command: string;
  /**
   * What follows the event's slug in the command.
   */
  options: string;
  /** Links to this site begin so when they are about it. */
  path: string;
}>;

/**
 * Their order is the order of display, and the first whose path fits is the one wanted.
 */
const SUBJECTS: readonly Subject[] = [
  { title: "People", command: "import", options: "FILE --as people", path: `/${ENTITY_PATH.PERSON}` },
  { title: "Sessions", command: "import", options: "FILE --as agenda", path: `/${ENTITY_PATH.MEETING}` },
  {
    title: "Organizations",
    command: "import",
    options: "FILE --as organizations",
    path: `/${ENTITY_PATH.ORGANIZATION}`,
  },
];
/**
 * Kept out of the list above, because its path begins every address and would match whatever comes
 * after it.
 */
const LOOK: Subject = {
  title: "Look, name, days, features and menus",
  command: "update-event",
  options: "--help",
  path: "/",
};

/** How the event is changed, with what the visitor came for on top. */
function Commands({ slug }: Readonly<{ slug: string }>) {
  // For "/meetings/some-session" this is Sessions, and the list reads Sessions, Look, People,
  // Organizations. `without` compares by identity, so `wanted` must be one of these very objects,
  // or it would appear twice.
  const wanted = SUBJECTS.find(({ path }) => location.pathname.startsWith(path)) ?? LOOK;
  return (
    <>
      <p>This event is changed on the server, with these commands:</p>
      <dl>
        {[wanted, ...without([LOOK, ...SUBJECTS], wanted)].map(({ title, command, options }) => (
          <div key={title}>
            <dt>{title}</dt>
            <dd>
              <code>{`npm run manage -- ${command} ${slug} ${options}`}</code>
            </dd>
          </div>
        ))}
      </dl>
    </>
  );
}

function Visitor() {
  const { event, slug, address, isKnown, name, isAdministrator } = useTracker(describeVisitor, []);
  // Before everything is known, a signed-in administrator would look like somebody who is not
  // signed in.
  if (!isKnown) return <p className="loading">Loading …</p>;
  // The commands are only text, so they also show to somebody who is not signed in. Only a
  // signed-in person who does not administer the event is turned away.
  const mayChange = name === undefined || isAdministrator;
  return (
    <>
      <h1>{event}</h1>
      {mayChange ? slug && <Commands slug={slug} /> : <p>You do not administer this event.</p>}
      <p>
        <a href={address}>Back to the event</a>
      </p>
      {name !== undefined && (
        <>
          <p>
            Signed in as <strong>{name}</strong>
          </p>
          <button type="button" onClick={leave}>
            Sign out
          </button>
        </>
      )}
    </>
  );
}

/** What the admin site shows: how its event is changed, and who is signed in. Links in mails sign people in. */
function Page() {
  // React calls the function once, for the first render. Calling it directly in the body would
  // subscribe again at every render.
  useState(subscribeInitialData);
  const connection = useTracker(describeConnection, []);
  // Tracked apart from the visitor, so the title needs only the community and does not wait for a
  // person.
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

/**
 * The wrapper takes care of links that sign somebody in, so the page itself handles no tokens.
 */
export const AdminPage = withAutoLogin({ dispatch: store.dispatch })(Page);

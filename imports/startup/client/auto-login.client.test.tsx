/*
 * Tries the auto-login composer in a jsdom page against a site that runs in a child process. The
 * setup waits for that site, points page and store at it, and only then do the tests run. `follow`
 * mounts the app at a link and records the sign-in and sign-out callbacks, which should stay
 * silent here: the test signs up first, and both links are opened within that one session.
 */
import { fork } from "node:child_process";
import { once } from "node:events";
import { openCache } from "imports/startup/client/open-cache";
import { setScope } from "imports/ui/actions/auth";
import { sessionActions } from "imports/ui/actions/session";
import store from "imports/ui/store";
import type { JSDOM } from "jsdom";
import { withAutoLogin } from "korvessa-api/api/accounts/composers/with-auto-login";
import "korvessa-collections/collections/first";
import { callServerAsync, defaultConnection } from "korvessa-platform/client/default";
import { openPage } from "korvessa-ui/testing";
import { setOnline } from "korvessa-utilities/lib/offline/offline";
import "korvessa-ui/notifications/screen-notices";
import { afterAll, expect, test, vi } from "vitest";

declare const jsdom: JSDOM;

const site = fork("scripts/run.mjs", ["imports/ui/actions/testing/site.ts"]);
/**
 * `once` resolves to the list of the event's arguments, so the first message is taken out of an
 * array. Nothing below can run before it, since the port is part of every address.
 */
const [{ port, accountId, communityId }] = await once(site, "message");
const host = `http://127.0.0.1:${port}`;
jsdom.reconfigure({ url: host });
openCache();
setOnline(true);
store.dispatch(setScope({ accountId, communityId }));
vi.spyOn(console, "error").mockReturnValue(undefined);

afterAll(() => {
  defaultConnection().disconnect();
  site.kill();
});

/** Opens the app by a link, and hears whom it signs in and out. */
function follow(link: string) {
  jsdom.reconfigure({ url: `${host}${link}` });
  const heard: string[] = [];
  const App = withAutoLogin({
    dispatch: store.dispatch,
    onLogin: () => heard.push("in"),
    onLogout: () => heard.push("out"),
    rest: { title: "Fair" },
  })((given) => <p>{Object.keys(given).join()}</p>);
  const { page, draw, close } = openPage(store);
  for (let times = 0; times < 2; times++) draw(<App />);
  expect(page.textContent).toBe("dispatch,title");
  return { heard, close };
}

test("one's own link keeps the session and leads on without its token; a wrong one changes nothing and says so", async () => {
  const ada = { email: "ada@example.org", password: "first password", accountId, communityId };
  await store.dispatch(sessionActions.sessionCreate({ ...ada, isSignUp: true }, {}));
  const userId = defaultConnection().userId();
  const login = await callServerAsync("users.generateLoginUrl", [{ userId, communityId }]);
  // The token stands between another parameter and a hash with a query of its own, so the address
  // expected below proves that `sort=name` and `#/?page=2` both survive its removal.
  const link = `/people?sort=name&authToken=${Object(login).token}#/?page=2`;

  // Taken before either link is opened: the equal length at the end shows that no history entry
  // was added.
  const { length } = window.history;
  const signedIn = follow(link);
  await vi.waitFor(() => expect(window.location.href).toBe(`${host}/people?sort=name#/?page=2`));
  expect([signedIn.heard, defaultConnection().userId()]).toEqual([[], userId]);
  signedIn.close();

  const refused = follow("/people?authToken=guessed");
  const patience = { timeout: 10_000 };
  await vi.waitFor(() => expect(document.body.textContent).toContain("This link has expired"), patience);
  expect(document.body.textContent).not.toContain("login-expired");
  expect([refused.heard, window.location.pathname, window.history.length]).toEqual([[], "/people", length]);
  expect(defaultConnection().userId()).toBe(userId);
  refused.close();
});

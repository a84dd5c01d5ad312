import { LoginSession, SESSION_KEY } from "korvessa-platform/accounts/login-session";
import type { SessionStorage } from "korvessa-platform/accounts/login-session";
import { takeReturnedCredential } from "korvessa-platform/accounts/outside-login";
import { keptInCookie } from "korvessa-platform/accounts/session-cookie";
import type { CallCallback, CallOptions } from "korvessa-platform/client/calls";
import { ServerConnection } from "korvessa-platform/client/connection";
import type { Replicas } from "korvessa-platform/client/replica";
import { serverAddress } from "korvessa-platform/client/server-address";
import { isCordova, isServer } from "korvessa-platform/environment";

type Client = Readonly<{
  connection: ServerConnection;
  session: LoginSession;
  returned: Promise<void> | undefined;
}>;

/** A phone that goes from one network to another has none for a moment. */
const CHANGES_NETWORK_WITHIN = 2000;

let replicas: Replicas | undefined;
let client: Client | undefined;

/** Says where the documents go that the app's connection brings. Called by the browser's entry, before its first use. */
export function receiveInto(given: Replicas): void {
  replicas = given;
}

/** The app's connection to its server. It opens when it is first asked for. */
export const defaultConnection = (): ServerConnection => openClient().connection;

/** Who is signed in on that connection. */
export const defaultSession = (): LoginSession => openClient().session;

/** Settles when somebody is signed in, or refused, who has come back from a provider. Nobody else has it. */
export const returnedLogin = (): Promise<void> | undefined => openClient().returned;

function openClient(): Client {
  if (isServer) throw new Error("The server has no connection to itself: its methods are called directly");
  client ??= start(new ServerConnection(serverAddress(), { replicas }));
  return client;
}

function start(connection: ServerConnection): Client {
  const storage = findStorage();
  // A phone app's page comes from the phone, which deletes nothing and gets no cookie from the server.
  const session = new LoginSession(connection, isCordova ? storage : keptInCookie(storage));
  const reportFailure = (error: unknown) => console.error("Signing in has failed:", error);
  // A lost network ends no connection. It would be noticed by its silence, half a minute later.
  addEventListener("offline", () => {
    setTimeout(() => {
      if (!navigator.onLine) connection.giveUp();
    }, CHANGES_NETWORK_WITHIN);
  });
  addEventListener("online", () => {
    if (connection.status().status === "waiting") connection.reconnect();
  });
  // A phone that was put away has often lost its connection without a word.
  document.addEventListener("visibilitychange", () => {
    if (document.visibilityState === "visible") connection.check();
  });
  addEventListener("storage", ({ key }) => {
    if (key === SESSION_KEY || key === null) session.follow().catch(reportFailure);
  });
  // Somebody goes back to a page that the browser has kept whole, as on iPhones: it has lost its connection, and has not
  // heard who signed out or in meanwhile.
  addEventListener("pageshow", ({ persisted }) => {
    if (!persisted) return;
    session.follow().catch(reportFailure);
    connection.disconnect();
    connection.reconnect();
  });
  const credential = takeReturnedCredential();
  const returned = credential && session.logIn("provider", { oauth: credential });
  returned?.catch(reportFailure);
  return { connection, session, returned };
}

/** A browser that forbids storage, or has no room in it, keeps its user signed in as long as the page is open. */
function findStorage(): SessionStorage {
  const ofPage = new Map<string, string>();
  const inBrowser = <Result>(use: (storage: Storage) => Result): Result | undefined => {
    try {
      return use(localStorage);
    } catch {
      return undefined;
    }
  };
  const removeItem = (key: string): void => {
    ofPage.delete(key);
    inBrowser((storage) => storage.removeItem(key));
  };
  return {
    getItem: (key) => ofPage.get(key) ?? inBrowser((storage) => storage.getItem(key)) ?? null,
    setItem(key, value) {
      ofPage.delete(key);
      inBrowser((storage) => storage.setItem(key, value));
      if (inBrowser((storage) => storage.getItem(key)) === value) return;
      // The next page is not to begin with what was there before.
      removeItem(key);
      ofPage.set(key, value);
    },
    removeItem,
  };
}

export const callServer = (
  name: string,
  params: readonly unknown[],
  options?: CallOptions,
  callback?: CallCallback,
): unknown => defaultConnection().call(name, params, options, callback);

export const callServerAsync = (
  name: string,
  params: readonly unknown[],
  options?: CallOptions,
): Promise<unknown> => defaultConnection().callAsync(name, params, options);

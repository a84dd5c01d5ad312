import {
  findSession,
  hashLoginToken,
  openLoginTokens,
  type SignedIn,
} from "korvessa-platform/accounts/login-tokens";
import type { Connection } from "korvessa-platform/methods/invocation";

type Session = Readonly<{ hash: string; unwatch(): void }>;

/** The session under which each connection of this process is signed in, by the connection's id. */
const sessions = new Map<string, Session>();

/** The stored form of the token with which the connection is signed in. */
export const sessionOf = (connection: Connection | null | undefined): string | undefined =>
  connection ? sessions.get(connection.id)?.hash : undefined;

/** How the connection has signed in. */
export function signInOf(connection: Connection | null | undefined): SignedIn | undefined {
  const hash = sessionOf(connection);
  return hash === undefined ? undefined : findSession(hash);
}

/** Whether a session goes on, also where its connection is lost: it may have ended while a call was waiting. */
export const isSessionOpen = (hash: string): boolean =>
  openLoginTokens().count({ selector: { _id: hash, isSession: true }, limit: 1 }) > 0;

/** Ties the connection to its session: when that is ended, from wherever, the connection ends too. */
export function beginSession(connection: Connection, token: string): void {
  const earlier = leaveSession(connection);
  follow(connection, hashLoginToken(token));
  // Comes last: a client that has gone meanwhile leaves at once.
  if (earlier === undefined) connection.onClose(() => leaveSession(connection));
}

function follow(connection: Connection, hash: string): void {
  const tokens = openLoginTokens();
  const query = { selector: { _id: hash, isSession: true } };
  const unwatch = tokens.watch(query, () => {
    if (sessions.get(connection.id)?.hash !== hash) return;
    if (tokens.count(query) > 0) follow(connection, hash);
    else connection.close();
  });
  sessions.set(connection.id, { hash, unwatch });
}

/** The connection goes on as a visitor's. Answers the session that it had. */
export function leaveSession(connection: Connection): string | undefined {
  const session = sessions.get(connection.id);
  session?.unwatch();
  sessions.delete(connection.id);
  return session?.hash;
}

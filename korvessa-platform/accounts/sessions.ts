import {
  findSession,
  hashLoginToken,
  openLoginTokens,
  type SignedIn,
} from "korvessa-platform/accounts/login-tokens";
import { LOGIN_EXPIRED, MethodError } from "korvessa-platform/errors";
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

/**
 * A session may end while one of its calls waits for something, also where its connection is lost. Answers what throws then,
 * for the moment in which the call writes.
 */
export function followSession(connection: Connection | null | undefined): () => void {
  const _id = sessionOf(connection);
  return () => {
    if (_id !== undefined && openLoginTokens().count({ selector: { _id, isSession: true }, limit: 1 }) === 0)
      throw new MethodError(LOGIN_EXPIRED, "You have been signed out. Please sign in again.");
  };
}

/** Ties the connection to its session: when that is ended or asked anew, from wherever, the connection ends too. */
export function beginSession(connection: Connection, token: string): void {
  const earlier = leaveSession(connection);
  follow(connection, hashLoginToken(token));
  // Comes last: a client that has gone meanwhile leaves at once.
  if (earlier === undefined) connection.onClose(() => leaveSession(connection));
}

function follow(connection: Connection, hash: string): void {
  const tokens = openLoginTokens();
  const query = { selector: { _id: hash, isSession: true }, fields: { askedAt: 1 } } as const;
  const begunAt = new Date();
  const unwatch = tokens.watch(query, () => {
    if (sessions.get(connection.id)?.hash !== hash) return;
    const [found] = tokens.find(query);
    const isAsked = found?.["askedAt"] instanceof Date && found["askedAt"] >= begunAt;
    if (found && !isAsked) follow(connection, hash);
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

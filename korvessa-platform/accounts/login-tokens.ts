import type { Table } from "korvessa-platform/collection/table";
import { atomic, currentTables } from "korvessa-platform/collection/tables";
import type { Document, Selector } from "korvessa-platform/documents/types";
import { nodeCrypto } from "korvessa-vendor/crypto/node-crypto";
import { currentCaller } from "korvessa-platform/methods/invocation";
import { randomSecret } from "korvessa-platform/random";

export type LoginToken = Readonly<{ token: string; tokenExpires: Date }>;

export type LoginTokenOptions = Readonly<{
  /** In milliseconds. */
  expiresIn?: number | undefined;
  isSingleUse?: boolean | undefined;
  /** The token signs in for this alone. */
  realm?: string | undefined;
  /** It goes to this address, and nowhere else: whoever comes with it reads the mails there. */
  mailedTo?: string | undefined;
}>;

const DAY = 24 * 60 * 60 * 1000;
const TOKEN_LIFETIME = 90 * DAY;

const FORGET_EVERY = 60 * 60 * 1000;
const FORGOTTEN_AT_ONCE = 1000;
let forgottenAt = 0;

const INDEXES = { value: [["userId"], ["expiresAt"]] } as const;

/**
 * Tokens by their hash. A session's token stays with one browser. One that was made for a link starts a session
 * of its own for each browser that comes with it, so signing out of one ends neither the link nor the others.
 */
export const openLoginTokens = (): Table => currentTables().open("loginTokens", INDEXES);

/** The only form in which a token is stored. The token is long and random, so a fast hash keeps it safe. */
export const hashLoginToken = (token: string): string =>
  nodeCrypto.createHash("sha256").update(token).digest("base64url");

/** A fresh token with the time of its making. It signs nobody in until it is stored for a user. */
export const stampLoginToken = (): Readonly<{ token: string; when: Date }> => ({
  token: randomSecret(),
  when: new Date(),
});

function store(userId: string, expiresIn: number, fields: Selector): LoginToken {
  const { token, when } = stampLoginToken();
  const tokenExpires = new Date(when.getTime() + expiresIn);
  openLoginTokens().insert({
    _id: hashLoginToken(token),
    userId,
    createdAt: when,
    expiresAt: tokenExpires,
    ...fields,
  });
  return { token, tokenExpires };
}

/**
 * A token that signs the user in, for a link or a QR code. Who has signed in for one realm alone gets no further by a
 * token that was made for them.
 */
export function createLoginToken(
  userId: string,
  { expiresIn = TOKEN_LIFETIME, isSingleUse = false, mailedTo, ...wanted }: LoginTokenOptions = {},
): LoginToken {
  const caller = currentCaller();
  const realm = (caller?.userId === userId ? caller.realm : undefined) ?? wanted.realm;
  return store(userId, expiresIn, {
    isSession: false,
    isSingleUse,
    ...(mailedTo !== undefined && { mailedTo }),
    ...(realm !== undefined && { realm }),
  });
}

/** A token with which one browser stays signed in, everywhere or in one realm. */
export function startSession(
  userId: string,
  address: string | null,
  realm?: string,
  mailedTo?: string,
): LoginToken {
  forgetExpired();
  return store(userId, TOKEN_LIFETIME, {
    isSession: true,
    address,
    ...(mailedTo !== undefined && { mailedTo }),
    ...(realm !== undefined && { realm }),
  });
}

/** Who has signed in, for what, and by a mail to which address, if it was one. */
export type SignedIn = Readonly<{
  userId: string;
  realm?: string | undefined;
  mailedTo?: string | undefined;
}>;

const signedInBy = ({ userId, realm, mailedTo }: StoredToken): SignedIn => ({
  userId,
  ...(typeof realm === "string" && { realm }),
  ...(typeof mailedTo === "string" && { mailedTo }),
});

type Redeemed = SignedIn & Readonly<{ session: LoginToken }>;

/** Who presents this token, and the session that goes on or begins with it; nothing when it is not valid. */
export function redeemLoginToken(token: string, address: string | null): Redeemed | undefined {
  const redeem = () => {
    const tokens = openLoginTokens();
    const _id = hashLoginToken(token);
    const found = tokens.find({ selector: { _id }, limit: 1 })[0];
    if (!found || !isValid(found)) return undefined;
    if (found["isSingleUse"]) tokens.remove({ _id });
    const signedIn = signedInBy(found);
    const { userId, realm, mailedTo } = signedIn;
    const session = found["isSession"]
      ? goOn(tokens, found, token)
      : startSession(userId, address, realm, mailedTo);
    return { ...signedIn, session };
  };
  return atomic(redeem, { mayRepeat: true });
}

type StoredToken = Document & { userId: string; expiresAt: Date };

const isValid = (found: Document): found is StoredToken =>
  typeof found["userId"] === "string" &&
  found["isLeft"] !== true &&
  found["expiresAt"] instanceof Date &&
  found["expiresAt"] > new Date();

/** Who keeps coming stays signed in. The new date is stored once a day, not with each connection. */
function goOn(tokens: Table, { _id, expiresAt }: StoredToken, token: string): LoginToken {
  const later = new Date(Date.now() + TOKEN_LIFETIME);
  if (later.getTime() - expiresAt.getTime() < DAY) return { token, tokenExpires: expiresAt };
  tokens.update({ _id }, { $set: { expiresAt: later } });
  return { token, tokenExpires: later };
}

/**
 * Who is signed in with this token of a browser's session. For plain web requests, which come without a connection:
 * the page sends the token itself, so no other site can make one in the user's name.
 */
export const findSessionUser = (token: string): SignedIn | undefined => findSession(hashLoginToken(token));

/** The same by the stored form of the token. */
export function findSession(hash: string): SignedIn | undefined {
  const found = openLoginTokens().find({ selector: { _id: hash }, limit: 1 })[0];
  return found && found["isSession"] === true && isValid(found) ? signedInBy(found) : undefined;
}

/** Signs the user out everywhere, links included, except for the session with this hash. */
export const endSessions = (userId: string, exceptHash?: string): number =>
  openLoginTokens().remove(exceptHash === undefined ? { userId } : { userId, _id: { $ne: exceptHash } });

function forgetExpired(): void {
  const now = Date.now();
  if (now - forgottenAt < FORGET_EVERY) return;
  forgottenAt = now;
  const tokens = openLoginTokens();
  const expired = tokens.find({ selector: { expiresAt: { $lt: new Date(now) } }, limit: FORGOTTEN_AT_ONCE });
  if (expired.length > 0) tokens.remove({ _id: { $in: expired.map(({ _id }) => _id) } });
}

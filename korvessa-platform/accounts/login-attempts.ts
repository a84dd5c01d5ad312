import type { Table } from "korvessa-platform/collection/table";
import { atomic, currentTables } from "korvessa-platform/collection/tables";
import type { Selector } from "korvessa-platform/documents/types";
import { findKnownBrowser } from "korvessa-platform/accounts/known-browsers";
import { nodeCrypto } from "korvessa-vendor/crypto/node-crypto";
import { openLoginTokens } from "korvessa-platform/accounts/login-tokens";
import { MethodError } from "korvessa-platform/errors";
import type { Caller, Connection } from "korvessa-platform/methods/invocation";
import { randomId } from "korvessa-platform/random";
import { logRefusal } from "korvessa-platform/rate-limit";

const MINUTE = 60 * 1000;
const COUNTED_FOR = 15 * MINUTE;
const FORGOTTEN_AT_ONCE = 1000;

/** So many may fail within that time for one account from one address. */
const USUAL_LIMIT = 10;

/**
 * Where somebody seems to be guessing, be it at one account from everywhere or from one address at all
 * accounts, each pair of the two has only a few tries. It always has some: nobody can lock out a stranger, and
 * a whole conference may share one address.
 */
const LIMIT_UNDER_ATTACK = 2;
const ATTACK_ON_ACCOUNT = 50;
const ATTACK_FROM_ADDRESS = 500;

const TOO_MANY_ATTEMPTS = "too-many-attempts";

const INDEXES = { value: [["account", "address", "at"], ["address", "at"], ["at"]] } as const;

const openAttempts = (): Table => currentTables().open("loginAttempts", INDEXES);

const count = (attempts: Table, selector: Selector): number =>
  attempts.count({ selector: { ...selector, at: { $gt: new Date(Date.now() - COUNTED_FOR) } } });

/** In milliseconds. A guesser leaves so many attempts that they are not counted for each further one. */
const KNOWN_FOR = 10_000;

/** Until when it is known of a network address that somebody guesses there. */
const attacking = new Map<string, number>();

function isAttackFrom(attempts: Table, address: string): boolean {
  if ((attacking.get(address) ?? 0) > Date.now()) return true;
  const isAttack = count(attempts, { address }) >= ATTACK_FROM_ADDRESS;
  if (isAttack) attacking.set(address, Date.now() + KNOWN_FOR);
  else attacking.delete(address);
  return isAttack;
}

/** Where somebody is or was signed in to this account, its owner is more likely than a stranger. */
const isKnown = (userId: string | undefined, address: string): boolean =>
  userId !== undefined && openLoginTokens().count({ selector: { userId, address }, limit: 1 }) > 0;

/** Stored as a hash, since people type passwords into the field for the name. */
const accountOf = (userIdOrName: string): string =>
  nodeCrypto.createHash("sha256").update(userIdOrName).digest("base64url");

/**
 * Where an attempt comes from: its network address, and what its browser says of itself; or the sign-in, in one realm or
 * everywhere, of a user who is asked for the password once more. The connection that is `signingIn` alone learns whether the
 * password was right.
 */
export type Origin = Readonly<{
  address: string;
  browser?: unknown;
  signedIn?: Pick<Caller, "realm">;
  signingIn?: Connection | null;
}>;

type Attempt = Readonly<{
  /** Somebody seems to be guessing, and this may be them. */
  isAttack: boolean;
  /** For a right password, with those before it. With false this one alone, of which nobody has learned whether it was. */
  takeBack: (isRight?: boolean) => void;
}>;

/**
 * Counts an attempt to sign in with a password, or refuses it when too many have failed. It counts as failed
 * from the start, so that many at once are counted too, until it is taken back.
 * Names that nobody has are counted like others. Whoever is signed in to this account, and a browser that has been
 * before, are counted by themselves: strangers behind the same address cannot use up their tries.
 */
export function beginAttempt(
  name: string,
  userId: string | undefined,
  { address: network, browser, signedIn }: Origin,
): Attempt {
  const attempts = openAttempts();
  const _id = randomId();
  const account = accountOf(userId ?? name);
  const own = signedIn ? `signed in ${signedIn.realm ?? ""}` : findKnownBrowser(userId, browser);
  const address = own ?? network;
  const isAttack = atomic(
    () => {
      const isSuspect =
        !own && (count(attempts, { account }) >= ATTACK_ON_ACCOUNT || isAttackFrom(attempts, address));
      const limit = isSuspect && !isKnown(userId, address) ? LIMIT_UNDER_ATTACK : USUAL_LIMIT;
      if (count(attempts, { account, address }) >= limit) return undefined;
      attempts.insert({ _id, account, address, at: new Date() });
      forgetOld(attempts);
      return isSuspect;
    },
    { mayRepeat: true },
  );
  if (isAttack === undefined) {
    // What nobody is called may be a password in the wrong field.
    const who = userId === undefined ? "a name that nobody has" : name;
    logRefusal("Cannot sign in for a while after too many wrong passwords", `${who}, from ${network}`);
    throw new MethodError(
      TOO_MANY_ATTEMPTS,
      'Too many attempts to sign in have failed. Please try again in a quarter of an hour, or choose a new password by "Forgot Your Password?": it lets you in at once.',
    );
  }
  return {
    isAttack,
    takeBack: (isRight = true) => void attempts.remove(isRight ? { account, address } : { _id }),
  };
}

/** For who has proved in another way that the account is theirs. */
export const forgetAttempts = (userId: string): void => {
  openAttempts().remove({ account: accountOf(userId) });
};

function forgetOld(attempts: Table): void {
  const selector = { at: { $lt: new Date(Date.now() - COUNTED_FOR) } };
  const old = attempts.find({ selector, limit: FORGOTTEN_AT_ONCE });
  if (old.length > 0) attempts.remove({ _id: { $in: old.map(({ _id }) => _id) } });
}

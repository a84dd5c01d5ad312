import { findKnownBrowser, forgetBrowsers } from "korvessa-platform/accounts/known-browsers";
import { hashLoginToken, openLoginTokens } from "korvessa-platform/accounts/login-tokens";
import { findUser, openUsers, toAddress } from "korvessa-platform/accounts/users";
import { atomic } from "korvessa-platform/collection/tables";
import type { Document } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";

/*
 * Nobody who signs up has to show that the mails of their address reach them: it may be a stranger's. This is kept as a
 * doubt with the address, until somebody has come by a link from a mail that went there who knows the password as well.
 * What the address gets that not anybody can take waits for its owner. Most users come by a mail, and leave no doubt.
 */

/**
 * `full`: somebody has signed up with the address. `later`: a user has taken it who had another one. `slight`: an event's
 * own sign-in service has named it without vouching for it, or the user is older than the question.
 */
export type Doubt = "full" | "later" | "slight";

/** `due` names what the address has got: it waits for its owner. */
type Doubted = Readonly<{ address: string; doubt: Doubt; due?: readonly string[] }>;

const FIELD = "services.doubts";

const addressesOf = (user: Document | undefined): readonly string[] => {
  const emails = user?.["emails"];
  const all = Array.isArray(emails) ? emails.map((email) => isFields(email) && email["address"]) : [];
  return all.filter((address) => typeof address === "string");
};

const servicesIn = (user: Document | undefined): Readonly<Record<string, unknown>> => {
  const services = user?.["services"];
  return isFields(services) ? services : {};
};

const isDoubtedAddress = (value: unknown): value is Doubted =>
  isFields(value) && typeof value["address"] === "string";

function doubtsIn(user: Document | undefined): readonly Doubted[] {
  const { doubts } = servicesIn(user);
  return Array.isArray(doubts) ? doubts.filter(isDoubtedAddress) : [];
}

const doubtsOf = (userId: string): readonly Doubted[] => doubtsIn(findUser({ _id: userId }));

const findDoubted = (userId: string, address: string): Doubted | undefined =>
  doubtsOf(userId).find((each) => each.address === toAddress(address));

const storeDoubts = (userId: string, doubts: readonly Doubted[]): void =>
  void openUsers().update(
    { _id: userId },
    doubts.length > 0 ? { $set: { [FIELD]: doubts } } : { $unset: { [FIELD]: "" } },
  );

/** Keeps what is doubted of an address, or that nothing is any more. */
function noteDoubt(userId: string, address: string, doubted?: Omit<Doubted, "address">): void {
  const own = toAddress(address);
  const others = doubtsOf(userId).filter((each) => each.address !== own);
  storeDoubts(userId, doubted ? [...others, { address: own, ...doubted }] : others);
}

/**
 * Why a user may not be whom the address names; nothing when they are. Slight doubts count for administrators alone, and
 * where something waits already.
 */
export function doubtOf(userId: string, address: string, isAdministrator = false): Doubt | undefined {
  const { doubt, due = [] } = findDoubted(userId, address) ?? {};
  return doubt === "slight" && !isAdministrator && due.length === 0 ? undefined : doubt;
}

/** Notes that somebody has got an address who may not be its owner. */
export const doubtOwner = (userId: string, address: string, doubt: Doubt = "full"): void =>
  noteDoubt(userId, address, { doubt });

/** Keeps something for the address' owner alone. Does nothing where there is no doubt who that is. */
export function keepForOwner(userId: string, address: string, what: string): void {
  const found = findDoubted(userId, address);
  if (found && !found.due?.includes(what))
    noteDoubt(userId, address, { doubt: found.doubt, due: [...(found.due ?? []), what] });
}

/**
 * Has all sessions sign in anew that did not begin with a mail to this address. Whoever decides there who comes in can say
 * why somebody no longer does; elsewhere they notice nothing.
 */
export const askSessions = (userId: string, address: string): void =>
  void openLoginTokens().update(
    { userId, isSession: true, mailedTo: { $ne: toAddress(address) } },
    { $set: { askedAt: new Date() } },
    { multi: true },
  );

/** What is kept for the owners of a user's addresses. */
export const keptIn = (user: Document | undefined): readonly Readonly<{ address: string; what: string }>[] =>
  doubtsIn(user).flatMap(({ address, due = [] }) => due.map((what) => ({ address, what })));

/** Whether something waits for the owner of the address still: others may have chosen the password. */
export const isAwaited = (userId: string, address: string): boolean =>
  (findDoubted(userId, address)?.due ?? []).length > 0;

/** Whoever the user is, they may have it. */
export function release(userId: string, what: string): void {
  for (const { address, doubt, due } of doubtsOf(userId))
    if (due?.includes(what)) noteDoubt(userId, address, { doubt, due: due.filter((each) => each !== what) });
}

/**
 * Mails go to the first address. One behind it, or beside a proven one, names nobody until it is proven, unless something
 * waits for its owner: that would go to whoever has the other one.
 */
export function isMereClaim(userId: string, address: string, isAdministrator = false): boolean {
  if (!doubtOf(userId, address, isAdministrator) || isAwaited(userId, address)) return false;
  const [first, ...others] = addressesOf(findUser({ _id: userId }));
  return first !== toAddress(address) || others.some((other) => !doubtOf(userId, other, isAdministrator));
}

type Addresses = readonly (string | undefined)[];

/**
 * Notes that a user has other addresses than before. Mails go to the first one: with another, all links end that are still
 * on their way, and it is its owner for whom things are kept. Who has come by then may not be the owner of a new address.
 */
export function noteNewAddresses(userId: string, earlier: Addresses, present: Addresses): void {
  const [before = [], now = []] = [earlier, present].map((all) =>
    all.flatMap((each) => (each ? toAddress(each) : [])),
  );
  atomic(
    () => {
      const tokens = openLoginTokens();
      if (before[0] !== now[0]) tokens.remove({ userId, isSession: false, mailedTo: { $exists: true } });
      const user = findUser({ _id: userId });
      const { doubts: _, leftAt: __, ...ways } = servicesIn(user);
      const hasCome =
        Object.keys(ways).length > 0 || tokens.count({ selector: { userId, isSession: true }, limit: 1 }) > 0;
      const known = doubtsIn(user).filter(({ address }) => now.includes(address));
      // Where nobody has come yet, only who reads the mails of a single address will.
      const further = hasCome || now.length > 1 ? now.filter((address) => !before.includes(address)) : [];
      const due = keptIn(user).map(({ what }) => what);
      storeDoubts(userId, [
        ...known.map(({ address, doubt }) => ({ address, doubt, ...(address === now[0] && { due }) })),
        ...further.map((address) => ({
          address,
          doubt: "later" as const,
          ...(address === now[0] && { due }),
        })),
      ]);
    },
    { mayRepeat: true },
  );
}

/**
 * The owner of an address has come by themselves, in a browser that has a name here. Where somebody has signed in there
 * with the password, they are the same. A session alone says nothing: others can have led the owner into theirs by a link.
 * Answers whether that is so, or no doubt was left.
 */
export function meetOwner(userId: string, address: string, browser: unknown): boolean {
  if (!findDoubted(userId, address)) return true;
  if (findKnownBrowser(userId, browser) === undefined) return false;
  noteDoubt(userId, address);
  return true;
}

/** Who has chosen the password by a mail is the owner, unless others may come by an outside service. */
export function noteChosenByMail(userId: string, address: string): void {
  const { identities } = servicesIn(findUser({ _id: userId }));
  if (identities === undefined) noteDoubt(userId, address);
}

/**
 * Leaves a user to whom the mails of this address reach, which is their only one now: passwords, sign-ins at outside
 * services and sessions end, but for those that began with such a mail.
 */
export function leaveToOwner(userId: string, address: string): void {
  atomic(
    () => {
      openUsers().update({ _id: userId }, { $set: { services: { leftAt: new Date() } } });
      const tokens = openLoginTokens();
      const others = { userId, mailedTo: { $ne: toAddress(address) } };
      tokens.remove({ ...others, isSession: false });
      // Whoever comes back with one of these hears why it has ended.
      tokens.update(
        { ...others, isSession: true },
        { $set: { isSession: false, isLeft: true } },
        { multi: true },
      );
      forgetBrowsers(userId);
    },
    { mayRepeat: true },
  );
}

/**
 * Whether a user was left to their address' owner since: what was made in their name before is a stranger's, but for what
 * began with a mail to that address.
 */
export function wasLeftSince(userId: string, time: number, mailedTo: string | undefined): boolean {
  const user = findUser({ _id: userId });
  const { leftAt } = servicesIn(user);
  const isOwners = mailedTo !== undefined && addressesOf(user).includes(mailedTo);
  return leftAt instanceof Date && leftAt.getTime() >= time && !isOwners;
}

/** Whether a session has ended because its user was left to the address' owner. */
export const wasLeft = (token: string): boolean =>
  openLoginTokens().count({ selector: { _id: hashLoginToken(token), isLeft: true }, limit: 1 }) > 0;

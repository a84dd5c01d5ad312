import { findKnownBrowser, forgetBrowsers } from "korvessa-platform/accounts/known-browsers";
import { findSessionUser, openLoginTokens } from "korvessa-platform/accounts/login-tokens";
import { findUser, openUsers } from "korvessa-platform/accounts/users";
import { atomic } from "korvessa-platform/collection/tables";
import { isFields } from "korvessa-platform/ejson";

/*
 * Nobody who signs up has to show that the mails of their address reach them: it may be a stranger's. This is kept as a
 * doubt with the user, until somebody has come by a link from a mail who knows the password as well. Whoever gives such a
 * user more than anybody can take lets the address' owner begin anew. Most users come by a mail, and leave no doubt.
 */

/**
 * `full`: somebody has chosen the address themselves. `slight`: an event's own sign-in service has named it without
 * vouching for it, or the user is older than the question.
 */
export type Doubt = "full" | "slight";

const FIELD = "services.doubt";

function doubtOf(userId: string): unknown {
  const services = findUser({ _id: userId })?.["services"];
  return isFields(services) ? services["doubt"] : undefined;
}

/** A mail goes to the first address alone, and says nothing of the others. */
function hasSeveralAddresses(userId: string): boolean {
  const emails = findUser({ _id: userId })?.["emails"];
  return Array.isArray(emails) && emails.length > 1;
}

/** Whether a user may not be whom the address names. Slight doubts count for administrators alone. */
export function isDoubted(userId: string, isAdministrator = false): boolean {
  const doubt = doubtOf(userId);
  return doubt !== undefined && (doubt !== "slight" || isAdministrator);
}

/** Notes that somebody has got an address who may not be its owner. */
export function doubtOwner(userId: string, doubt: Doubt = "full"): void {
  openUsers().update({ _id: userId }, { $set: { [FIELD]: doubt } });
}

/**
 * Notes that a user has another address. Links that went to the one before end. Who has come by then may not be the owner
 * of the new one.
 */
export function noteNewAddress(userId: string): void {
  atomic(
    () => {
      const tokens = openLoginTokens();
      tokens.remove({ userId, isMailed: true, isSession: false });
      const hasCome = tokens.count({ selector: { userId, isSession: true }, limit: 1 }) > 0;
      if (!hasCome && findUser({ _id: userId })?.["services"] === undefined) return;
      doubtOwner(userId);
      tokens.update({ userId }, { $unset: { isMailed: "" } }, { multi: true });
    },
    { mayRepeat: true },
  );
}

/** What the browser knows of those who have signed in there before. */
export type Acquaintance = Readonly<{ browser?: unknown; session?: unknown }>;

/**
 * The owner has come by themselves. Where somebody has signed in with the password, or is signed in, they are the same.
 * Answers whether that is so, or no doubt was left.
 */
export function meetOwner(userId: string, { browser, session }: Acquaintance): boolean {
  if (doubtOf(userId) === undefined) return true;
  const isSame =
    findKnownBrowser(userId, browser) !== undefined ||
    (typeof session === "string" && findSessionUser(session)?.userId === userId);
  if (!isSame || hasSeveralAddresses(userId)) return false;
  openUsers().update({ _id: userId }, { $unset: { [FIELD]: "" } });
  return true;
}

/**
 * Leaves a user to whom the mails of their address reach: passwords, sign-ins at outside services and sessions end, but
 * for those that began with a mail.
 */
export function leaveToOwner(userId: string): void {
  atomic(
    () => {
      const rest = hasSeveralAddresses(userId)
        ? { $set: { services: { doubt: "full" } } }
        : { $unset: { services: "" } };
      openUsers().update({ _id: userId }, rest);
      openLoginTokens().remove({ userId, isMailed: { $ne: true } });
      forgetBrowsers(userId);
    },
    { mayRepeat: true },
  );
}

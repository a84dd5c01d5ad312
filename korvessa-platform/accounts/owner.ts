import { findKnownBrowser, forgetBrowsers } from "korvessa-platform/accounts/known-browsers";
import { openLoginTokens } from "korvessa-platform/accounts/login-tokens";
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

/** Notes that somebody has got an address who may not be its owner. Links that went to another one end. */
export function doubtOwner(userId: string, doubt: Doubt = "full"): void {
  atomic(
    () => {
      openUsers().update({ _id: userId }, { $set: { [FIELD]: doubt } });
      const tokens = openLoginTokens();
      tokens.remove({ userId, isMailed: true, isSession: false });
      tokens.update({ userId }, { $unset: { isMailed: "" } }, { multi: true });
    },
    { mayRepeat: true },
  );
}

/**
 * The owner has come by themselves. In a browser in which somebody has signed in with the password they are the same.
 * Answers whether that is so, or no doubt was left.
 */
export function meetOwner(userId: string, browser: unknown): boolean {
  if (doubtOf(userId) === undefined) return true;
  if (!findKnownBrowser(userId, browser) || hasSeveralAddresses(userId)) return false;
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

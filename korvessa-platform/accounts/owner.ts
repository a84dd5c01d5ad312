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
  if (!findKnownBrowser(userId, browser)) return false;
  openUsers().update({ _id: userId }, { $unset: { [FIELD]: "" } });
  return true;
}

/**
 * Leaves a user in doubt to whom the mails of the address reach: passwords, sign-ins at outside services and sessions end,
 * but for those that began with a mail. Answers whether there was a doubt. Slight ones count for administrators alone.
 */
export function leaveToOwner(userId: string, { isAdministrator = false } = {}): boolean {
  return atomic(
    () => {
      const doubt = doubtOf(userId);
      if (doubt === undefined || (doubt === "slight" && !isAdministrator)) return false;
      openUsers().update({ _id: userId }, { $unset: { services: "" } });
      openLoginTokens().remove({ userId, isMailed: { $ne: true } });
      forgetBrowsers(userId);
      return true;
    },
    { mayRepeat: true },
  );
}

import type { Table } from "korvessa-platform/collection/table";
import { atomic, currentTables } from "korvessa-platform/collection/tables";
import { nodeCrypto } from "korvessa-vendor/crypto/node-crypto";

/*
 * In which browsers somebody has signed in with their password. Each browser has a name that it tells nobody but this
 * server; with the user's id it is kept as a hash.
 */

const DAY = 24 * 60 * 60 * 1000;
const REMEMBERED_FOR = 400 * DAY;

const openBrowsers = (): Table => currentTables().open("knownBrowsers", { value: [["userId"]] });

/** Long enough that nobody guesses another browser's name. */
const isName = (browser: unknown): browser is string =>
  typeof browser === "string" && browser.length >= 40 && browser.length <= 100;

const hash = (userId: string, browser: string): string =>
  nodeCrypto.createHash("sha256").update(`${userId} ${browser}`).digest("base64url");

/** What stands for the browser, if the user has signed in there. */
export function findKnownBrowser(userId: string | undefined, browser: unknown): string | undefined {
  if (userId === undefined || !isName(browser)) return undefined;
  const _id = hash(userId, browser);
  return openBrowsers().count({ selector: { _id }, limit: 1 }) > 0 ? _id : undefined;
}

export function rememberBrowser(userId: string, browser: unknown): void {
  if (!isName(browser)) return;
  const _id = hash(userId, browser);
  const browsers = openBrowsers();
  atomic(
    () => {
      browsers.remove({ userId, at: { $lt: new Date(Date.now() - REMEMBERED_FOR) } });
      const { numberAffected } = browsers.update({ _id }, { $set: { at: new Date() } });
      if (numberAffected === 0) browsers.insert({ _id, userId, at: new Date() });
    },
    { mayRepeat: true },
  );
}

/** For a new password: who knew the old one is a stranger from now on. */
export const forgetBrowsers = (userId: string): void => {
  openBrowsers().remove({ userId });
};

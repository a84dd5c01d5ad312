import { forgetBrowsers } from "korvessa-platform/accounts/known-browsers";
import { endSessions } from "korvessa-platform/accounts/login-tokens";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { leaveFiles } from "korvessa-utilities/lib/files/own-files";

const { PASSWORD_RESET_TOKENS, PEOPLE, USERS } = COLLECTIONS_NAMES;

/**
 * What goes with a person: their address and password, whatever signs them in, and the files that they have sent. Who
 * is still somebody stays.
 */
export function forgetUser(userId: string): void {
  if (getCollection(PEOPLE).table.count({ selector: { userId }, limit: 1 }) > 0) return;
  endSessions(userId);
  forgetBrowsers(userId);
  getCollection(PASSWORD_RESET_TOKENS).remove({ userId });
  leaveFiles({ userId });
  getCollection(USERS).remove(userId);
}

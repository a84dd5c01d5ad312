import { forgetBrowsers } from "korvessa-platform/accounts/known-browsers";
import { endSessions } from "korvessa-platform/accounts/login-tokens";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { leaveFiles, ownFiles, toUpload } from "korvessa-utilities/lib/files/own-files";

const { IMAGES, PASSWORD_RESET_TOKENS, PEOPLE, USERS } = COLLECTIONS_NAMES;

/** The files that somebody has sent. Each profile photo, former ones too, is also kept as a picture of its event. */
export function leaveFilesFrom(userId: string): void {
  const urls = ownFiles.find({ userId }).map((file) => toUpload(file).url);
  if (urls.length > 0) getCollection(IMAGES).remove({ url: { $in: urls } });
  leaveFiles({ userId });
}

/**
 * What goes with a person: their address and password, whatever signs them in, and the files that they have sent. Who
 * is still somebody stays.
 */
export function forgetUser(userId: string): void {
  if (getCollection(PEOPLE).table.count({ selector: { userId }, limit: 1 }) > 0) return;
  endSessions(userId);
  forgetBrowsers(userId);
  getCollection(PASSWORD_RESET_TOKENS).remove({ userId });
  leaveFilesFrom(userId);
  getCollection(USERS).remove(userId);
}

/*
 * Reads the first address out of a user of unknown shape, giving undefined where there is no list
 * of addresses.
 */
import { isFields } from "korvessa-platform/ejson";
import { memberOf, textOf } from "korvessa-utilities/common/operation";

/** The first address of a user. */
export function getEmailAddress(user: unknown): string | undefined {
  const emails = memberOf(user, "emails");
  const first: unknown = Array.isArray(emails) ? emails[0] : undefined;
  return isFields(first) ? textOf(first, "address") : undefined;
}

import { getCollection } from "korvessa-platform/collection/registry";

export const MANY = 60;

/** Signs up the same people as everybody who calls this. Answers how many of them were new. */
export function signUpMany(where: Readonly<{ accountId: string; communityId: string }>): number {
  const users = getCollection("users");
  const emails = Array.from({ length: MANY }, (_, index) => `person${index}@example.org`);
  return emails.filter((email) => users.findOrCreatePersonProfile({ ...where, email }).isNewUser).length;
}

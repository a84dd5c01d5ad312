import { getCollection } from "korvessa-platform/collection/registry";

export const MANY = 60;

/** Between two people, so that whoever starts at the same time signs up each at the same moment. */
const PACE = 25;

/** Signs up the same people as everybody who starts at this time. Answers how many of them were new. */
export function signUpMany(
  where: Readonly<{ accountId: string; communityId: string }>,
  startsAt: number,
): number {
  const users = getCollection("users");
  const emails = Array.from({ length: MANY }, (_, index) => `person${index}@example.org`);
  return emails.filter((email, index) => {
    while (Date.now() < startsAt + index * PACE);
    return users.findOrCreatePersonProfile({ ...where, email }).isNewUser;
  }).length;
}

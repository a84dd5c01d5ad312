/*
 * Makes up sessions of an hour each. Roles are cast once per fetch, before the first record, so
 * nobody speaks in one session and attends another.
 */
import { castRoles, faker, madeUp, some, timeDuring, title } from "./made-up";

export const getFakeAgenda = madeUp("meetingsAmount", (feed) => {
  const { hosts, others } = castRoles(feed);
  return () => ({
    id: faker.string.uuid(),
    name: title(),
    capacity: 500,
    startsAt: timeDuring(feed),
    duration: 60,
    keywords: faker.helpers.multiple(() => faker.hacker.noun(), { count: 3 }).join(","),
    description: faker.lorem.paragraph(),
    speakerIds: some(hosts, 1, 2),
    attendeeIds: some(others, 10, 100),
  });
});

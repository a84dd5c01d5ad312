import { castRoles, faker, madeUp, some, timeDuring, title } from "./made-up";

/** Where there is nobody who could invite, the meetings have no requester. */
export const getFakePrivateMeetings = madeUp("privateMeetingsAmount", (feed) => {
  const { hosts, others } = castRoles(feed);
  return () => ({
    id: faker.string.uuid(),
    name: title(),
    startsAt: timeDuring(feed),
    duration: 30,
    description: faker.lorem.paragraph(),
    requestorId: some(hosts, 1, 1)[0] ?? null,
    acceptedIds: some(others, 2, 10),
  });
});

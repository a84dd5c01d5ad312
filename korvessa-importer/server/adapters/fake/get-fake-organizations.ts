/*
 * Makes up organizations with staff from the community's people. Each staff list is drawn
 * separately, so one person may belong to several organizations.
 */
import { faker, madeUp, outsideIds, some } from "./made-up";

export const getFakeOrganizations = madeUp("organizationsAmount", (feed) => {
  const ids = outsideIds(feed);
  return () => ({
    externalId: faker.string.uuid(),
    name: faker.company.name(),
    tags: faker.helpers.multiple(() => faker.company.catchPhraseNoun(), { count: 2 }).join(","),
    description: faker.company.catchPhrase(),
    staffIds: some(ids, 2, 20),
  });
});

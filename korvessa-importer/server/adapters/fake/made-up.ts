import {
  type DataFetcher,
  dataFetcher,
  type Feed,
  fetched,
} from "korvessa-importer/server/adapters/common/data-fetcher";
import { FAKE_DATE_TIME_FORMAT } from "korvessa-importer/constants/date-time-formats";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { othersTurn } from "korvessa-platform/turns";
import { FakeDataIntegrationSchema } from "korvessa-schema/models/communities/integrations/fake-data";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { allFakers } from "korvessa-vendor/faker";
import { difference } from "korvessa-vendor/lodash";

type Settings = DocumentOf<typeof FakeDataIntegrationSchema>;

/** Makes up everything but the names of people, which have languages of their own. */
export const faker = allFakers.en_US;

/** Records of different kinds do not share their ids. */
const models = ["peopleAmount", "meetingsAmount", "privateMeetingsAmount", "organizationsAmount"] as const;

const AT_ONCE = 50;
const SHOWN = 10;

/**
 * A feed that makes its records up. Equal seeds give equal records: the generator is everybody's, so it is seeded anew
 * for each record, and others may use it in between. A feed is switched off when it is fetched.
 */
export const madeUp = (
  amount: (typeof models)[number],
  prepare: (feed: Feed<Settings>) => () => Fields,
): DataFetcher =>
  dataFetcher(FakeDataIntegrationSchema, async (feed) => {
    const { settings, importJob, isTest } = feed;
    getCollection(COLLECTIONS_NAMES.IMPORT_JOBS).update(importJob._id, {
      $set: { "feedInfo.active": false },
    });
    faker.seed(settings.seed);
    const makeUp = prepare(feed);
    const count = isTest ? 1 : (settings[amount] ?? 0);
    const records: Fields[] = [];
    while (records.length < count) {
      if (records.length % AT_ONCE === 0) await othersTurn();
      faker.seed([settings.seed, models.indexOf(amount), records.length]);
      records.push(makeUp());
    }
    const result = fetched(records, records.slice(0, SHOWN));
    return { ...result, transformedData: result.rawData };
  });

/** By what the community's people are known outside. Who has no such id cannot be referred to. */
export const outsideIds = ({ community }: Feed<Settings>): string[] =>
  getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES)
    .find({ communityId: community._id, removedAt: null }, { fields: { membership: 1 } })
    .fetch()
    .flatMap(({ membership }) => membership?.externalId ?? []);

export const some = (ids: readonly string[], min: number, max: number): string[] =>
  faker.helpers.arrayElements(ids, faker.number.int({ min, max }));

const SHARE_OF_HOSTS = 0.04;

/** A few people who speak or invite, and the others. */
export function castRoles(feed: Feed<Settings>): { hosts: string[]; others: string[] } {
  const ids = outsideIds(feed);
  const hosts = faker.helpers.arrayElements(ids, Math.ceil(ids.length * SHARE_OF_HOSTS));
  return { hosts, others: difference(ids, hosts) };
}

export const title = (): string => faker.lorem.sentence().replace(/\.$/, "");

/** A time during the event, as its clocks show it. */
export function timeDuring({ community: { startsAt, endsAt, timeZone } }: Feed<Settings>): string {
  if (!startsAt || !endsAt) throw new ImporterError("No Dates", "The community has no start or no end");
  const time = moment(faker.date.between({ from: startsAt, to: endsAt }));
  return (timeZone ? time.tz(timeZone) : time).format(FAKE_DATE_TIME_FORMAT);
}

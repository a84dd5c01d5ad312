import type { FeedCommunity } from "korvessa-importer/server/adapters/common/data-fetcher";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { getCollection } from "korvessa-platform/collection/registry";
import moment from "korvessa-utilities/common/dates";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { IntegrationField } from "korvessa-utilities/constants/data-feeds";
import { mapKeys, pickBy } from "korvessa-vendor/lodash";

type Values = Readonly<Record<string, string | Date | undefined>>;

const under = (path: string, values: Values) => ({
  $set: mapKeys(
    pickBy(values, (value) => value !== undefined),
    (_value, name) => `${path}.${name}`,
  ),
});

/** Keeps what an outside system has granted with the community's connection to it. */
export const keepWithCommunity = (
  { _id }: Pick<FeedCommunity, "_id">,
  field: IntegrationField,
  granted: Values,
): void => void getCollection(COLLECTIONS_NAMES.COMMUNITIES).update(_id, under(field, granted));

/** Keeps it with the settings of an import job. */
export const keepWithJob = (importJobId: string, communityId: string, granted: Values): void =>
  void getCollection(COLLECTIONS_NAMES.IMPORT_JOBS).update(
    { _id: importJobId, communityId },
    under("feedInfo.dataFeedSettings", granted),
  );

/** Whether a date lies ahead; one that is missing or unreadable does not. */
export const liesAhead = (date: Date | string | undefined): boolean =>
  date !== undefined && moment().isBefore(new Date(date));

/** When something that lasts so many seconds ends, as a text with the server's offset. */
export const inSeconds = (seconds: unknown): string =>
  moment()
    .add(Number(seconds) || 0, "seconds")
    .format();

/** The token in a system's answer. Without one it has refused to sign the server in, whatever the status was. */
export function grantedToken(answer: unknown, name = "access_token"): string {
  const token = textOf(answer, name);
  if (!token) throw new ImporterError("Authentication token failed", "The outside system has given no token");
  return token;
}

import type Community from "korvessa-collections/models/communities/community";
import { findTargets } from "korvessa-importer/server/import/fields";
import { MODELS } from "korvessa-importer/server/import/import-record";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import { CREDENTIALS } from "korvessa-schema/models/data-import/import-job/feed-info";
import { decryptAll, lookupHash } from "korvessa-utilities/common/secrets";
import { FEED_DATA_SOURCE_NAMES, INTEGRATION_FIELDS } from "korvessa-utilities/constants/data-feeds";
import { IMPORT_JOB_DATA_SOURCES } from "korvessa-utilities/constants/data-import";
import { keysOf } from "korvessa-utilities/constants/table";
import { attempt, isEmpty, omit, pick } from "korvessa-vendor/lodash";

const FACTS = ["name", "dataSource", "active", "lastImportedAt", "lastImportedHash", "personId"] as const;

/** What outside systems grant for a while. */
const GRANTED = [
  ...["accessToken", "tokenType", "expiresIn", "expiresAt", "refreshToken", "createdAt", "scope"],
  ...["token", "appToken", "userToken", "sessionId"],
];

/** What changes without another answer: how the feed runs, and what it is granted. */
const PASSING = [
  ...["name", "active", "lastImportedAt", "lastImportedHash", "personId"],
  ...GRANTED.map((name) => `dataFeedSettings.${name}`),
];

/** Whether the time has passed until which the servers were to import it. */
export const hasEnded = ({ importSettings }: Pick<ImportJob, "importSettings">): boolean =>
  (importSettings?.stopImportsAfter?.getTime() ?? Infinity) < Date.now();

/** Stands for the keys with which a feed shows who it is. Who has none but granted ones is alone with them. */
export function accessOf({ feedInfo }: ImportJob, community: Community): string {
  const source = keysOf(INTEGRATION_FIELDS).find(
    (name) => FEED_DATA_SOURCE_NAMES[name] === feedInfo?.dataSource,
  );
  const settings = { ...(source && community[INTEGRATION_FIELDS[source]]), ...feedInfo?.dataFeedSettings };
  const keys = omit(pick(settings, ...CREDENTIALS), GRANTED);
  return lookupHash(JSON.stringify(isEmpty(keys) ? community._id : decryptAll(keys)));
}

/**
 * Stands for all that decides what a feed brings: its settings, and the fields that the event has for it. Once a day it
 * is another one. Some systems count as changed only what stands in a record itself, and a list that changes while it is
 * read may pass over somebody: they come with the day's first import.
 */
function hashOf(job: ImportJob): string {
  const { communityId, dataModelName, feedInfo, fieldMappings, overwriteSettings, importSettings } = job;
  const collectionName = MODELS[dataModelName]?.collectionName;
  const targets = collectionName ? findTargets(communityId, collectionName) : [];
  const known = targets.map(({ field, name }) => [field, name]);
  const asked = omit(decryptAll(feedInfo), PASSING);
  const day = new Date().toISOString().slice(0, "2027-05-04".length);
  return lookupHash(JSON.stringify([asked, fieldMappings, overwriteSettings, importSettings, known, day]));
}

/**
 * What a run knows of its job's feed; how the system is entered, only the job keeps. Where anything else is wanted than
 * at the last import, it begins from the start: what was there already would never come.
 */
export function feedFactsOf(job: ImportJob) {
  const { dataSource, feedInfo } = job;
  const facts = feedInfo && pick(feedInfo, FACTS);
  if (!facts || dataSource !== IMPORT_JOB_DATA_SOURCES.DATA_FEED) return facts;
  const hash = attempt(hashOf, job);
  // Settings that cannot be read fail the run, which then says so.
  const lastImportedHash = hash instanceof Error ? undefined : hash;
  const isSame = facts.lastImportedHash === lastImportedHash;
  return { ...(isSame ? facts : omit(facts, "lastImportedAt")), lastImportedHash };
}

import { exportFigures } from "korvessa-api/api/data-export/figures";
import { EXPORTED_TABLES, type ExportedTable } from "korvessa-api/api/data-export/tables";
import { isStrangers } from "korvessa-api/utils/access/kept-for-owner";
import { findReadable } from "korvessa-api/utils/access/readable";
import { Viewer } from "korvessa-api/utils/access/viewer";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import { Line, othersTurn } from "korvessa-platform/turns";
import { respond, respondText } from "korvessa-platform/web/respond";
import { route } from "korvessa-platform/web/routes";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { id } from "korvessa-schema/types/optional";
import { CSV_MARK, csvLineFor } from "korvessa-utilities/common/csv";
import { filtersCommonSchema } from "korvessa-utilities/common/schema/filters";
import { fromAddress, toAddress } from "korvessa-utilities/common/secrets";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { EXPORT_TYPES } from "korvessa-utilities/constants/export";
import { storedValuesOf } from "korvessa-utilities/constants/table";
import { omit } from "korvessa-vendor/lodash";

const PATH = "/exports";
const AT_ONCE = 100;

/** Milliseconds for which the file can be fetched. Its address needs no sign-in, and may have been passed on. */
const FETCHED_WITHIN = 60 * 60 * 1000;

const ids = { type: Array, optional: true } as const;

/** What somebody wants to have as a file. */
export const exportSchema = schema({
  exportType: { type: String, allowedValues: storedValuesOf(EXPORT_TYPES) },
  /** Only these, or all but those; else all that the search finds. */
  selected: ids,
  "selected.$": Id,
  excluded: ids,
  "excluded.$": Id,
  terms: { type: Object, blackbox: true, optional: true },
  /** The message on the screen in whose place the result comes. */
  notificationId: id,
}).extend(filtersCommonSchema().pick("searchBy"));

/** With the one who wants it: they get what they may read. */
const jobSchema = exportSchema.extend(
  schema({
    userId: Id,
    communityId: Id,
    accountId: id,
    /** Of their session, if it began with a mail. */
    mailedTo: { type: String, optional: true },
  }),
);

export type Export = DocumentOf<typeof jobSchema>;

/** Table programs take this for a time, which they do not do with one that names its zone. */
const DATE_TIME = "YYYY-MM-DD HH:mm:ss";

const isChosen =
  ({ selected = [], excluded = [] }: Export) =>
  ({ _id }: Document): boolean =>
    (selected.length === 0 || selected.includes(_id)) && !excluded.includes(_id);

async function toFile(
  viewer: Viewer,
  wanted: Export,
  { collectionName, columns: fixed, isOfAll, isAsked = () => true, findMore }: ExportedTable,
  toLine: ReturnType<typeof csvLineFor>,
): Promise<string> {
  const { terms = {} } = wanted;
  // What the list is narrowed to, and what was searched for in it.
  const searchBy = [terms["searchBy"], wanted.searchBy].flatMap((some) => (Array.isArray(some) ? some : []));
  const own = isOfAll ? {} : { personId: viewer.personId };
  const asked = { ...omit(terms, ["limit", "skip"]), searchBy, ...own };
  const found = findReadable(viewer, collectionName, "search", asked, { isOneList: true });
  const documents = found.parts
    .flatMap(({ cursor }) => cursor.documents())
    .filter(isChosen(wanted))
    .filter((document) => isAsked(document, terms));
  const columns = [...fixed, ...(findMore?.(viewer.communityId) ?? [])];
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(viewer.communityId);
  // By the event's clocks, as on its pages.
  const asRead = (value: unknown): unknown =>
    value instanceof Date && community ? community.getDateTimeInTimeZone(value).format(DATE_TIME) : value;
  let file = `${CSV_MARK}${toLine(columns.map(([title]) => title))}`;
  for (const [index, document] of documents.entries()) {
    if (index % AT_ONCE === AT_ONCE - 1) await othersTurn();
    file += toLine(columns.map(([, valueOf]) => asRead(valueOf(document))));
  }
  return file;
}

/** As the user reads it. */
const nameOf = (exportType: string): string => EXPORTED_TABLES[exportType]?.name ?? "statistics";

async function write(wanted: Export, languages: string | undefined): Promise<string> {
  const { communityId, accountId, userId, exportType, terms = {} } = wanted;
  const viewer = new Viewer({ communityId, accountId }, userId);
  const table = EXPORTED_TABLES[exportType];
  const toLine = csvLineFor(languages);
  if (table) return toFile(viewer, wanted, table, toLine);
  return CSV_MARK + (await exportFigures(viewer, terms)).map(toLine).join("");
}

/** The file is made when it is fetched. Its address is for whoever has asked for it. */
handleJobs(JOB_TYPES.EXPORT_DATA, (job) => {
  const { exportType, communityId, notificationId } = jobSchema.parse(job.data);
  const host = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId)?.appHost() ?? "";
  const url = `${host}${PATH}/${toAddress(job._id)}`;
  const data = { notificationId, url, exportName: nameOf(exportType) };
  getCollection(COLLECTIONS_NAMES.JOBS_RESULTS).finishJob({ type: job.type, communityId, data }, job);
});

const files = new Line();

route("GET", `${PATH}/:job`, async ({ params, headers, incoming }, response) => {
  const _id = fromAddress(params["job"] ?? "");
  const createdAt = { $gt: new Date(Date.now() - FETCHED_WITHIN) };
  const fresh = { _id, type: JOB_TYPES.EXPORT_DATA, createdAt };
  const [job] = _id ? getCollection("jobs").find(fresh).documents() : [];
  const wanted = job && jobSchema.parse(Object(job["data"]));
  if (!wanted || isStrangers({ ...wanted, madeAt: Number(job["createdAt"]) })) {
    respondText(response, 404, "This file is no longer here. Please export it again.");
    return;
  }
  await respond(headers, response, {
    type: "text/csv; charset=utf-8",
    body: await files.make(incoming, () => write(wanted, headers["accept-language"])),
    headers: { "Content-Disposition": `attachment; filename="${nameOf(wanted.exportType)}.csv"` },
  });
});

import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { fetchJson, recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { followPages } from "korvessa-importer/server/adapters/common/follow-pages";
import { readEach } from "korvessa-importer/server/adapters/common/read-each";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { type Fields, isFields } from "korvessa-platform/ejson";

type Credentials = Readonly<{ clientKey: string; apiKey: string }>;

type List = Credentials &
  Readonly<{
    endpoint: string;
    /** Only a few items. */
    isTest?: boolean;
    lastImportedAt?: Date | string | undefined;
    qs?: Readonly<Record<string, string | undefined>>;
  }>;

const PAGE_SIZE = 100;
const TRIAL_SIZE = 5;

const ask = (endpoint: string, { clientKey, apiKey }: Credentials, qs = {}): Promise<unknown> =>
  fetchJson({
    url: addressOf("openWater") + endpoint,
    qs,
    headers: { "X-ClientKey": clientKey, "X-ApiKey": apiKey },
  });

/** All items of a list. Its pages are numbered from 0, and the one after the last is empty. */
export async function fetchDataRecursive({
  endpoint,
  isTest = false,
  lastImportedAt,
  qs = {},
  ...credentials
}: List): Promise<Fields[]> {
  const lastModifiedSinceUtc = lastImportedAt && new Date(lastImportedAt).toISOString();
  const pageSize = isTest ? TRIAL_SIZE : PAGE_SIZE;
  const pages = await followPages({
    async read(pageIndex = "0") {
      const page = await ask(endpoint, credentials, { ...qs, lastModifiedSinceUtc, pageIndex, pageSize });
      if (!isFields(page) || !Array.isArray(page["items"]))
        throw new ImporterError("Unreadable Answer", `OpenWater has answered ${endpoint} without a list`);
      return { items: recordsAt(page, "items"), following: String(Number(pageIndex) + 1) };
    },
    next: ({ items, following }) => (items.length > 0 ? following : undefined),
    isTest,
  });
  return pages.flatMap(({ items }) => items);
}

/** The applications of these sessions, each once. The lists only name them: what was submitted is read one by one. */
export async function fetchApplications({
  sessions,
  ...credentials
}: Credentials & Readonly<{ sessions: readonly Readonly<Fields>[] }>): Promise<Fields[]> {
  const ids = new Set<string>();
  for (const { id } of sessions) {
    const qs = { sessionId: String(id) };
    const listed = await fetchDataRecursive({ endpoint: "/Applications", ...credentials, qs });
    for (const application of listed) ids.add(String(application["id"]));
  }
  return readEach(ids, async (id) => {
    const application = await ask(`/Applications/${encodeURIComponent(id)}`, credentials);
    if (!isFields(application))
      throw new ImporterError("Unreadable Answer", `OpenWater has not answered the application ${id}`);
    return application;
  });
}

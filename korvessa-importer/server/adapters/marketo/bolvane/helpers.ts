/*
 * Reads folders, programs and program tokens from Marketo's asset API. Each exported reader gets
 * an access token first and then sends its requests one after another through ask, so the results
 * keep the order of the input. One refused request fails the whole read. The ids that one reader
 * finds are the input of the next: folder names, folder ids, program ids.
 */
import { fetchJson, recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import {
  getMarketoToken,
  type MarketoClient,
} from "korvessa-importer/server/adapters/marketo/get-marketo-token";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import type { MarketoIntegrationSchema } from "korvessa-schema/models/communities/integrations/marketo";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { memberOf } from "korvessa-utilities/common/operation";
import { pick } from "korvessa-vendor/lodash";

type Settings = DocumentOf<typeof MarketoIntegrationSchema>;

/**
 * Both the number of items asked for and the step of the offset; the two must agree, or items
 * would be skipped or read twice.
 */
const PAGE_SIZE = 200;
/**
 * Each program costs a request of its own, so a trial stops after this many.
 */
const TRIAL_SIZE = 5;

/**
 * The whole object is handed on, so settings that also carry a token and its expiry have it used
 * again while it is valid.
 */
export const getAccessToken = async (client: MarketoClient): Promise<string> =>
  (await getMarketoToken(client)).accessToken;

/** The system answers errors with the status of a success. */
async function ask(
  { restEndpoint }: Settings,
  token: string,
  path: string,
  qs: Readonly<Record<string, string | number>>,
): Promise<Fields[]> {
  const headers = { Authorization: `Bearer ${token}` };
  const answer = await fetchJson({ url: `${restEndpoint}/asset/v1/${path}`, headers, qs });
  // Only a literal true counts as success. The messages of all errors are joined into the detail
  // of the exception.
  if (memberOf(answer, "success") !== true)
    throw new ImporterError(
      "Marketo Error",
      recordsAt(answer, "errors")
        .map(({ message }) => message)
        .join(" "),
    );
  return recordsAt(answer, "result");
}

/**
 * "Agenda 1, ,Agenda 2" gives two names: blanks around a name and empty parts are dropped. A
 * missing setting gives an empty list.
 */
const namesIn = (list = ""): string[] =>
  list
    .split(",")
    .map((name) => name.trim())
    .filter(Boolean);

/** The folders that the settings name, with commas between them. */
export async function getFolders(settings: Settings): Promise<Fields[]> {
  const token = await getAccessToken(settings);
  const folders: Fields[] = [];
  for (const name of namesIn(settings.folderNames))
    folders.push(...(await ask(settings, token, "folder/byName.json", { name })));
  return folders;
}

/** The programs that lie in these folders. */
export async function getPrograms(settings: Settings, folderIds: readonly unknown[]): Promise<Fields[]> {
  const token = await getAccessToken(settings);
  const programs: Fields[] = [];
  for (const id of folderIds) {
    const path = `folder/${encodeURIComponent(String(id))}/content.json`;
    for (let offset = 0, isMore = true; isMore; offset += PAGE_SIZE) {
      const content = await ask(settings, token, path, { maxReturn: PAGE_SIZE, offset });
      // A folder holds other things too, such as emails; only programs are kept.
      programs.push(...content.filter(({ type }) => type === "Program"));
      // Counts the content before the filter, since a full page may hold few programs. With 350
      // items the pages bring 200 and 150, and the second ends the loop; with exactly 200 one more
      // request is needed to see the end.
      isMore = content.length === PAGE_SIZE;
    }
  }
  return programs;
}

/** A row for each program, with its own tokens as columns; of the settings' fields, if they name any. */
export async function getSessions(
  settings: Settings,
  programIds: readonly unknown[],
  isTest: boolean,
): Promise<Fields[]> {
  const token = await getAccessToken(settings);
  // An empty list means no restriction, see the push below.
  const fields = namesIn(settings.fields);
  const sessions: Fields[] = [];
  for (const id of isTest ? programIds.slice(0, TRIAL_SIZE) : programIds) {
    const path = `folder/${encodeURIComponent(String(id))}/tokens.json`;
    // The path is the same for folders and programs; folderType says that this id is a program's.
    const found = await ask(settings, token, path, { folderType: "Program" });
    // Each token becomes a column by its name; if a name comes twice, the last value stays.
    const columns = Object.fromEntries(
      found.flatMap((folder) => recordsAt(folder, "tokens")).map(({ name, value }) => [name, value]),
    );
    // The id goes first, so a token named "id" would replace it. Names in the settings that the
    // program has no token for give no column.
    sessions.push({ id, ...(fields.length > 0 ? pick(columns, fields) : columns) });
  }
  return sessions;
}

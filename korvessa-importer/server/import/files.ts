/*
 * Turns the addresses in a row's "files" and "videos" into file records and works out which files
 * the meeting has afterwards. For each list, filesAfter compares the addresses with what the last
 * import and other lists have named, uses known files again and inserts the others. Both lists end
 * up in the one field filesIds, so the second goes on from the result of the first. File records
 * are written here, but the meeting is not: its new field, the entries to remember and the moves
 * go back to the caller.
 */
import type { Entry } from "korvessa-collections/collections/data-import/last-imports";
import { removeAssociatedFiles } from "korvessa-collections/helpers/file";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type { ImportContext, Move } from "korvessa-importer/server/import/context";
import type { Lists, Memory } from "korvessa-importer/server/import/last-import";
import { compareList, namedElsewhere } from "korvessa-importer/server/import/lists";
import type { Row } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FILE_TYPES } from "korvessa-utilities/constants/files";
import { difference, uniq } from "korvessa-vendor/lodash";
import mime from "korvessa-vendor/mime";

const LISTS = [
  ["files", FILE_TYPES.FILE_EXTERNAL],
  ["videos", FILE_TYPES.VIDEO_EXTERNAL],
] as const;

/** The fields that hold addresses of files. */
export const FILE_LISTS = LISTS.map(([list]) => list);

/** "https://…/Handout%201.pdf?key=…" is called "Handout 1.pdf". */
function nameIn(url: string): string {
  const path = URL.canParse(url) ? new URL(url).pathname : url;
  const last = path.split("/").findLast(Boolean) ?? url;
  // A lone percent sign, as in "100%.pdf", makes decodeURIComponent throw. The name then stays as
  // it is written.
  try {
    return decodeURIComponent(last);
  } catch {
    return last;
  }
}

function addFile(url: string, type: string, communityId: string): string {
  const name = nameIn(url);
  const mimetype = mime.getType(name) ?? undefined;
  return getCollection(COLLECTIONS_NAMES.FILES).insert({
    communityId,
    type,
    url,
    name,
    mimetype,
    workflows: [],
  });
}

/**
 * The files that a meeting has after the row. They stay where the outside system keeps them. What somebody has added
 * here remains.
 */
export function filesAfter(
  row: Row,
  meeting: Meeting | undefined,
  before: Memory,
  { community: { _id: communityId } }: ImportContext,
): Readonly<{ fields: Readonly<{ filesIds?: readonly string[] }>; lists: Lists; moves: readonly Move[] }> {
  const files = getCollection(COLLECTIONS_NAMES.FILES);
  const present = meeting?.filesIds ?? [];
  const lists: Record<string, readonly Entry[]> = {};
  const moves: Move[] = [];
  // This must be replaced and not changed in place: at the end, being still the same array as
  // present means that there is nothing to write.
  let filesIds = present;
  for (const [list, type] of LISTS) {
    const urls = row.lists[list];
    // A row without this list leaves its files alone, which is not the same as an empty list.
    if (!urls) continue;
    const last = before.lists[list] ?? [];
    const elsewhere = namedElsewhere(before, list);
    // Of entries with the same address the later one wins: what this list brought last goes before
    // the meeting's own files, and those before what other lists have named.
    const known = new Map<string, string>([
      ...elsewhere.map(([url, id]) => [url, id] as const),
      ...(meeting?.getFiles() ?? []).map(({ url, _id }) => [url ?? "", _id] as const),
      ...last.map(([url, id]) => [url, id] as const),
    ]);
    const now = uniq(urls).map((url) => ({
      name: url,
      id: known.get(url) ?? addFile(url, type, communityId),
    }));
    const change = compareList(last, elsewhere, now, (id) => present.includes(id));
    lists[list] = change.entries;
    const gone = change.gone.filter((id) => present.includes(id));
    // The entries are already kept above, so they are remembered even when no file comes or goes.
    if (change.came.length + gone.length === 0) continue;
    // If a meeting has a, b and x, b is gone and c has come, this gives a, x, c.
    filesIds = [...difference(filesIds, gone), ...change.came];
    const nameOf = (id: string): string => files.findOne(id)?.name ?? "";
    moves.push({ list, came: change.came.map(nameOf), went: gone.map(nameOf) });
    removeAssociatedFiles({ filesIds: gone, communityId });
  }
  return { fields: filesIds === present ? {} : { filesIds }, lists, moves };
}

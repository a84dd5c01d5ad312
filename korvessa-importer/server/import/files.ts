import type Meeting from "korvessa-collections/models/meetings/meeting";
import type { ImportContext } from "korvessa-importer/server/import/context";
import type { Row } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FILE_TYPES } from "korvessa-utilities/constants/files";
import { uniq } from "korvessa-vendor/lodash";
import mime from "korvessa-vendor/mime";

const LISTS = [
  ["files", FILE_TYPES.FILE_EXTERNAL],
  ["videos", FILE_TYPES.VIDEO_EXTERNAL],
] as const;

/** "https://…/Handout%201.pdf?key=…" is called "Handout 1.pdf". */
function nameIn(url: string): string {
  const path = URL.canParse(url) ? new URL(url).pathname : url;
  const last = path.split("/").findLast(Boolean) ?? url;
  try {
    return decodeURIComponent(last);
  } catch {
    return last;
  }
}

/**
 * The files that a meeting has after the row. They stay where the outside system keeps them. What somebody has added
 * here remains, and so does what the row no longer names.
 */
export function filesAfter(
  { fields }: Row,
  meeting: Meeting | undefined,
  { community: { _id: communityId } }: ImportContext,
): Readonly<{ filesIds?: string[] }> {
  const files = getCollection(COLLECTIONS_NAMES.FILES);
  const present = new Set(meeting?.getFiles().map(({ url }) => url));
  const added = LISTS.flatMap(([field, type]) => {
    const urls = Array.isArray(fields[field]) ? uniq(fields[field].map(String)) : [];
    return urls
      .filter((url) => !present.has(url))
      .map((url) => {
        const name = nameIn(url);
        const mimetype = mime.getType(name) ?? undefined;
        return files.insert({ communityId, type, url, name, mimetype, workflows: [] });
      });
  });
  return added.length > 0 ? { filesIds: [...(meeting?.filesIds ?? []), ...added] } : {};
}

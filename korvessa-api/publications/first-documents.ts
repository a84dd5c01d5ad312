import { selectReadable } from "korvessa-api/utils/access/readable";
import type { Viewer } from "korvessa-api/utils/access/viewer";
import type { Document, Selector } from "korvessa-platform/documents/types";
import { textOf } from "korvessa-utilities/common/operation";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { STYLE_SETTINGS } from "korvessa-utilities/constants/style-settings";

const { COMMUNITIES, IMAGES, NAV_LINKS, PAGES, SITES } = COLLECTIONS_NAMES;

/**
 * What the first picture of an event is made of, by the names of its collections: a small part of the initial data, as
 * this viewer may read them. Without such an event there is none.
 */
export function firstDocuments(viewer: Viewer): Readonly<Record<string, readonly Document[]>> {
  const found: Record<string, readonly Document[]> = {};
  const add = (name: CollectionName, selector: Selector): readonly Document[] =>
    (found[name] = selectReadable(viewer, name, { selector }).parts.flatMap(({ cursor }) =>
      cursor.documents(),
    ));
  const { communityId } = viewer;
  const [community] = communityId ? add(COMMUNITIES, { _id: communityId }) : [];
  if (!community) return {};
  add(COLLECTIONS_NAMES.STYLE_SETTINGS, { type: STYLE_SETTINGS.GLOBAL });
  for (const name of [SITES, PAGES, NAV_LINKS]) add(name, {});
  const logoId = textOf(community, "logoImageId");
  if (logoId) add(IMAGES, { _id: logoId });
  return found;
}

import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { randomId } from "korvessa-platform/random";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { WIDGET_NAVIGATION_KIND } from "korvessa-utilities/constants/widgets";
import { mapValues, omit } from "korvessa-vendor/lodash";

/** The id of each copy by that of its original. */
export type CopiedIds = Map<string, string>;

export type Copy = Fields & { _id: string };

const HISTORY = ["createdAt", "updatedAt", "isSample", "rootDependenciesIds"];

/** What a record in a copied tree gets from the widget that holds it. */
const PLACE = ["communityId", "pageId", "widgetConfigId", "isFromWidget"];

function drawId(original: unknown, ids: CopiedIds): string {
  const id = randomId();
  if (typeof original === "string") ids.set(original, id);
  return id;
}

/** Whatever refers to an original that was copied refers to the copy. */
const redirected = (fields: Fields, ids: CopiedIds): Fields => {
  const redirect = (value: unknown): unknown =>
    Array.isArray(value)
      ? value.map(redirect)
      : typeof value === "string"
        ? (ids.get(value) ?? value)
        : value;
  return mapValues(fields, redirect);
};

/** Links belong to a menu, and those of an account menu to an id that only the header knows. */
function drawIdsOfNavLinks({ _id, widgetType, accountWidgetConfigId }: Document, ids: CopiedIds): void {
  if (!WIDGET_NAVIGATION_KIND.includes(String(widgetType))) return;
  if (accountWidgetConfigId) drawId(accountWidgetConfigId, ids);
  const owners = [_id, accountWidgetConfigId].filter(Boolean);
  const navLinks = getCollection(COLLECTIONS_NAMES.NAV_LINKS).table;
  for (const link of navLinks.find({ selector: { widgetConfigId: { $in: owners } } })) drawId(link._id, ids);
}

function copyTree(widget: Document, ids: CopiedIds): Copy {
  const _id = drawId(widget._id, ids);
  drawIdsOfNavLinks(widget, ids);
  const owned = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).ownedBy(widget);
  const embedded = owned.map(({ link, documents }) => {
    const copies = documents.map((document) => {
      const copy =
        link.name === "children" ? copyTree(document, ids) : { ...document, _id: drawId(document._id, ids) };
      return omit(copy, HISTORY, PLACE);
    });
    return [link.name, link.isMany ? copies : copies[0]];
  });
  const own = omit(
    widget,
    HISTORY,
    owned.map(({ link }) => link.idField),
  );
  return { ...redirected(own, ids), ...Object.fromEntries(embedded), _id };
}

/** A copy of a widget with copies of all that belongs to it, ready to be inserted. */
export function copyOfWidget(id: string, ids: CopiedIds): Copy {
  const [widget] = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).table.find({ selector: { _id: id } });
  if (!widget) throw new Error(`There is no widget "${id}" to copy`);
  return copyTree(widget, ids);
}

/** Gives copied menus their links. */
export function copyNavLinks(ids: CopiedIds, communityId: unknown): void {
  const navLinks = getCollection(COLLECTIONS_NAMES.NAV_LINKS);
  for (const link of navLinks.table.find({ selector: { _id: { $in: [...ids.keys()] } } }))
    navLinks.insert(
      { ...redirected(omit(link, HISTORY), ids), _id: ids.get(link._id), communityId },
      { skipMove: true },
    );
}

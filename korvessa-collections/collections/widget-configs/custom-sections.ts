/*
 * Swaps a section of the layout for a page's own copy, and back. The page keeps pairs of ids in
 * `customLayoutSections`, layout section beside copy, and each function changes the widget and
 * that list within one `atomic` call, so that no pair should name a copy that is gone.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";
import { duplicate } from "korvessa-collections/collections/widget-configs/placing";
import { widgets } from "korvessa-collections/collections/widget-configs/tree";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";

/**
 * Looked up at each call, so loading this module does not need the pages to be registered yet.
 */
const pages = () => getCollection(COLLECTIONS_NAMES.PAGES);

/** Gives a page its own copy of a section of the layout. Answers the copy's id. */
export function createCustomLayoutSection({
  mainLayoutSectionId,
  pageId,
}: Readonly<{ mainLayoutSectionId: string; pageId: string }>): string {
  return atomic(() => {
    const customLayoutSectionId = duplicate(mainLayoutSectionId, { pageId });
    if (!customLayoutSectionId)
      throw new MethodError(NOT_FOUND_ERROR, `There is no layout section "${mainLayoutSectionId}"`);
    const customLayoutSections = { mainLayoutSectionId, customLayoutSectionId };
    pages().update(pageId, { $addToSet: { customLayoutSections } });
    return customLayoutSectionId;
  });
}

/** Takes a page's own section away, so that it shows that of the layout again. */
export function removeCustomLayoutSection({
  customLayoutSectionId,
  pageId,
}: Readonly<{ customLayoutSectionId: string; pageId: string }>): string {
  return atomic(() => {
    widgets().remove(customLayoutSectionId);
    // A page that is missing or has no list counts as having no pairs. Of the pairs A–1 and B–2,
    // removing copy 2 leaves A–1.
    const { customLayoutSections = [] } = pages().findOne(pageId) ?? {};
    const others = customLayoutSections.filter(
      (section) => section.customLayoutSectionId !== customLayoutSectionId,
    );
    pages().update(pageId, { $set: { customLayoutSections: others } });
    return customLayoutSectionId;
  });
}

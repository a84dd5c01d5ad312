/*
 * Moves the styles of a default page to another theme. The template is built once for each theme,
 * and both results are walked side by side with the stored widgets. A style changes where the
 * stored value still equals that of the old theme.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { type Fields, isFields } from "korvessa-platform/ejson";
import type Page from "korvessa-collections/models/page";
import { SYSTEM_PAGE_TEMPLATES } from "korvessa-collections/templates/defaults/pages";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { ThemeKey } from "korvessa-utilities/constants/themes";
import { isEqual, omit } from "korvessa-vendor/lodash";

const fieldsIn = (document: unknown, field: string): Fields => {
  const value = isFields(document) ? document[field] : undefined;
  return isFields(value) ? value : {};
};

const childrenIn = (widget: Fields): readonly unknown[] =>
  Array.isArray(widget["children"]) ? widget["children"] : [];

function changeStyle(widgetId: string, before: Fields, after: Fields): void {
  const [old, wanted] = [before, after].map((widget) => fieldsIn(widget["styleSetting"], "styles"));
  // Nothing is read or written for a widget that looks the same in both themes.
  if (!old || !wanted || isEqual(old, wanted)) return;
  const widgets = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS);
  const styleSettings = getCollection(COLLECTIONS_NAMES.STYLE_SETTINGS);
  const widget = widgets.findOne(widgetId);
  const stored = widget?.styleSettingId ? styleSettings.findOne(widget.styleSettingId) : undefined;
  if (!stored) {
    // Without a stored style setting, the template's goes onto the widget itself, without its _id.
    const styleSetting = omit(fieldsIn(after, "styleSetting"), "_id");
    widgets.update(widgetId, { $set: { styleSetting } }, { communityId: widget?.communityId });
    return;
  }
  const present = fieldsIn(stored, "styles");
  // A style missing both in the store and in the old theme counts as untouched too, so new styles
  // of the wanted theme are added.
  const untouched = Object.keys({ ...old, ...wanted }).filter((name) => isEqual(present[name], old[name]));
  // With color red and size 2 stored, an old theme of red and 1 and a wanted one of blue and 3,
  // color becomes blue and size stays 2.
  const styles = { ...omit(present, untouched), ...omit(wanted, Object.keys(omit(wanted, untouched))) };
  styleSettings.update(stored._id, { $set: { styles } }, { communityId: stored.communityId });
}

/** The contents of a page in two themes have the same widgets. What people have rebuilt since is left alone. */
function follow(widgetId: string | undefined, before: unknown, after: unknown): void {
  const widget = widgetId && getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).findOne(widgetId);
  // Another widget type means the page was rebuilt here, so the walk stops for this widget and all
  // below it.
  if (!widget || !isFields(before) || !isFields(after) || widget.widgetType !== before["widgetType"]) return;
  changeStyle(widget._id, before, after);
  const wanted = childrenIn(after);
  // Children are paired by position; a stored child that is missing ends its branch.
  const children = widget.getChildren();
  for (const [index, child] of childrenIn(before).entries())
    follow(children[index]?._id, child, wanted[index]);
}

/** Brings a default page from one theme to another: only styles differ, and those that somebody has set stay. */
export function changeTheme(page: Page, prevTheme: ThemeKey, theme: ThemeKey): void {
  const template = page.systemPageType && SYSTEM_PAGE_TEMPLATES[page.systemPageType];
  if (!template) return;
  const { communityId, contentId } = page;
  // Page and community are the same in both builds, so that the theme alone makes the difference.
  const [before, after] = [prevTheme, theme].map((each) =>
    template.build({}, { _id: page._id, scope: { communityId, theme: each } }),
  );
  atomic(() => follow(contentId, before?.["content"], after?.["content"]));
}

import WIDGETS, { LAYOUT_KIND, WIDGET_COLUMNS_KIND } from "korvessa-utilities/constants/widgets";
import { kebabCase } from "korvessa-vendor/lodash";

type Name = string | null | undefined;

/** A name as a part of a class, without words that all classes of its kind begin with anyway. */
const partOf = (name: Name, ...words: readonly string[]): string =>
  words.reduce(
    (part, word) => part.replaceAll(new RegExp(`-?\\b${word}\\b-?`, "g"), ""),
    kebabCase(name ?? ""),
  );

const withPrefix = (prefix: string, part: string): string => (part === "" ? "" : `${prefix}-${part}`);

const joined = (...classes: readonly string[]): string => [...new Set(classes)].filter(Boolean).join(" ");

const COLUMNS = "group-columns";

function classesOfType(widgetType: Name): readonly string[] {
  const part = partOf(widgetType, "group", "widget");
  if (widgetType === WIDGETS.GROUP) return ["group"];
  if (widgetType && WIDGET_COLUMNS_KIND.includes(widgetType)) return [`group-${part}`, COLUMNS];
  if (widgetType && LAYOUT_KIND.includes(widgetType)) return [`group-${part}`, "group-layout"];
  return [withPrefix("widget", part)];
}

/** The classes by which style sheets, the community's own among them, find a widget. */
export function getWidgetClassnames({
  widgetType,
  widgetName,
}: Readonly<{ widgetType?: Name; widgetName?: Name }>): string {
  const classes = classesOfType(widgetType);
  const kind = classes[0]?.startsWith("group") ? "group" : "widget";
  return joined(...classes, withPrefix(kind, partOf(widgetName, "group", "widget")));
}

/** The same for a page. */
export function getPageClassnames({
  systemPageType,
  name,
}: Readonly<{ systemPageType?: Name; name?: Name }>): string {
  const prefix = systemPageType ? "page-system" : "page-custom";
  return joined(withPrefix(prefix, partOf(systemPageType, prefix)), withPrefix(prefix, partOf(name, prefix)));
}

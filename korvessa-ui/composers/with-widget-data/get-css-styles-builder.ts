import type { SheetDefinition } from "korvessa-styles/sheets/definition";
import { Sheet } from "korvessa-styles/sheets/sheet";
import {
  buildSSRStyleObjects,
  getSSRClassNames,
  getStyleSheetIds,
} from "korvessa-ui/composers/with-widget-data/helpers";
import { _console } from "korvessa-utilities/common/console";
import { logStyleSettings } from "korvessa-utilities/common/logs/style-settings";
import type { StyleContext } from "korvessa-utilities/common/styles";
import { clsx } from "korvessa-vendor/clsx";
import type { ClassValue } from "korvessa-vendor/clsx";
import { md5 } from "korvessa-vendor/js-md5";

/** What a view spreads onto the element that it draws as a part. */
export type PartProps = Readonly<{ className?: string; "data-m"?: string }>;

/** Gives the properties of a part, with further classes. */
export type Css = (part: string, ...classNames: readonly ClassValue[]) => PartProps;

type Request = Readonly<{
  /** A function is called only when there is no such sheet yet. */
  jssStyles: SheetDefinition | (() => SheetDefinition);
  stylesId: string;
  stylesVersion: string | number;
  scope?: string;
}>;

type Live = Readonly<{ css: Css; number: number }>;

/** The page's sheets by the ids of their elements. */
const live = new Map<string, Live>();
const rendered = new Map<string, Css>();

const cssOf =
  (classes: Readonly<Record<string, string>>, { stylesVersion, scope = "", stylesId }: Request): Css =>
  (part, ...classNames) => {
    const generated = classes[part];
    if (generated) return { className: clsx(classNames, generated), "data-m": part };
    _console.error(
      `Style name "${part}" does not exist, this can be a name typo or the result of invalid styling. styleSheetId: s-${stylesId}; stylesScope: ${scope}; stylesVersion: ${stylesVersion}`,
    );
    return { className: clsx(classNames) };
  };

/** Of numbered versions only a greater one is newer; of others, any different one. */
const isOlder = (version: string | null, than: string | number): boolean =>
  version !== String(than) && !(typeof than === "number" && Number(version) > than);

/**
 * The sheet of a style setting in the page. There is one for each id: a newer version or another scope takes its place,
 * under the same class names.
 */
export function getCssStyles(request: Request): Css {
  const { jssStyles, stylesVersion, scope = "" } = request;
  const { sheetId, sheetKey } = getStyleSheetIds(request);
  const sent = getSSRClassNames(sheetKey);
  if (sent) {
    const css = rendered.get(sheetKey) ?? cssOf(sent, request);
    rendered.set(sheetKey, css);
    return css;
  }
  const element = document.getElementById(sheetId);
  const present = live.get(sheetId);
  const version = element?.getAttribute("data-version") ?? null;
  logStyleSettings(
    `${sheetId} oldStylesVersion ${version} stylesVersion ${stylesVersion} oldElement`,
    element,
  );
  const isCurrent =
    element && !isOlder(version, stylesVersion) && element.getAttribute("data-scope") === scope;
  if (present && isCurrent) {
    logStyleSettings(`${sheetId} skip creating`);
    return present.css;
  }
  logStyleSettings(`${sheetId} ${element ? "oldStylesVersion removing" : "creating"}`);
  const number = present?.number ?? live.size;
  const sheet = new Sheet(typeof jssStyles === "function" ? jssStyles() : jssStyles, {
    classPrefix: "c-",
    name: String(number),
    attributes: { id: sheetId, "data-scope": scope, "data-version": String(stylesVersion) },
  });
  sheet.attach(element);
  const css = cssOf(sheet.classes, request);
  live.set(sheetId, { css, number });
  return css;
}

export default getCssStyles;

type ClassNames = Readonly<Record<string, Readonly<Record<string, string>>>>;

type RenderedWidget = Readonly<{
  styleSetting: Readonly<{ _id: string }>;
  jssStyles: SheetDefinition;
  stylesScope: string;
  stylesVersion: number;
  styleSettingsByType: StyleContext;
}>;

/**
 * All sheets of a page as the server sends them: their text, and a script with what the browser need not compute. The
 * classes of each part stand by the id of the style setting.
 */
export function buildCssStylesForSSR(
  widgets: readonly RenderedWidget[],
): Readonly<{ style: string; script: string; classNames: ClassNames }> {
  const classNames: Record<string, Readonly<Record<string, string>>> = {};
  const styles: Record<string, string> = {};
  const jssClassNames: Record<string, Readonly<Record<string, string>>> = {};
  const jssStyleSettings: Record<string, Record<string, string>> = {};
  const styleSettingsByTypes: Record<string, Record<string, string>> = {};
  const hashedValues: Record<string, unknown> = {};
  const hashed = (values: object): Record<string, string> =>
    Object.fromEntries(
      Object.entries(values).map(([name, value]) => {
        const hash = md5(JSON.stringify(value)).slice(0, 12);
        hashedValues[hash] ??= value;
        return [name, hash];
      }),
    );
  for (const { styleSetting, jssStyles, stylesScope, stylesVersion, styleSettingsByType } of widgets) {
    const { sheetKey } = getStyleSheetIds({ stylesId: styleSetting._id, stylesVersion, scope: stylesScope });
    if (sheetKey in styles) continue;
    const name = String(Object.keys(styles).length);
    const { text, classes } = new Sheet(jssStyles, { classPrefix: "s-", name });
    styles[sheetKey] = text;
    jssClassNames[sheetKey] = classes;
    classNames[styleSetting._id] = classes;
    jssStyleSettings[sheetKey] = hashed(jssStyles);
    styleSettingsByTypes[sheetKey] = hashed(styleSettingsByType);
  }
  const sheets = buildSSRStyleObjects({
    styles,
    jssClassNames,
    jssStyleSettings,
    styleSettingsByTypes,
    hashedValues,
  });
  return { ...sheets, classNames };
}

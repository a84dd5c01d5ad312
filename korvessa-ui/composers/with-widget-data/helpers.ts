import { isRule } from "korvessa-styles/sheets/definition";
import type { SheetDefinition } from "korvessa-styles/sheets/definition";
import { textOf } from "korvessa-utilities/common/operation";
import type { StyleContext } from "korvessa-utilities/common/styles";
import { compress } from "korvessa-vendor/css-compressor";
import { mapValues } from "korvessa-vendor/lodash";

/** Tables by sheet key; each value's content lies under its hash in a table that all sheets share. */
type Hashes = Readonly<Record<string, Readonly<Record<string, string>> | undefined>>;

declare global {
  interface Window {
    SSR_JSS_STYLES?: Hashes;
    SSR_JSS_CLASS_NAMES?: Hashes;
    SSR_JSS_STYLE_SETTINGS_BY_TYPES?: Hashes;
    SSR_JSS_HASHED_VALUES?: Readonly<Record<string, unknown>>;
  }
}

type SheetName = Readonly<{ stylesId: string; stylesVersion: string | number; scope?: string }>;

/** The id of a sheet's element, and the key of this very version of the sheet. */
export function getStyleSheetIds({ stylesId, stylesVersion, scope = "" }: SheetName) {
  const sheetId = `s-${stylesId}`;
  return { sheetId, sheetKey: `${sheetId}_${scope}_${stylesVersion}` };
}

/** The classes of a sheet that the server has sent with the page. */
export const getSSRClassNames = (sheetKey: string): Readonly<Record<string, string>> | undefined =>
  window.SSR_JSS_CLASS_NAMES?.[sheetKey];

const restore = (hashes: Readonly<Record<string, string>>): Readonly<Record<string, unknown>> =>
  mapValues(hashes, (hash) => window.SSR_JSS_HASHED_VALUES?.[hash]);

const isSheet = (value: Readonly<Record<string, unknown>>): value is SheetDefinition =>
  Object.values(value).every(isRule);
const isContext = (value: unknown): value is StyleContext => textOf(value, "currentTheme") !== undefined;

export function getSSRJssStyles(sheetKey: string): SheetDefinition | false {
  const hashes = window.SSR_JSS_STYLES?.[sheetKey];
  const sheet = hashes && restore(hashes);
  return sheet && isSheet(sheet) ? sheet : false;
}

export function getSSRStyleSettingByType(sheetKey: string): StyleContext | false {
  const hashes = window.SSR_JSS_STYLE_SETTINGS_BY_TYPES?.[sheetKey];
  const context = hashes && restore(hashes);
  return isContext(context) ? context : false;
}

/** What the server has computed for a sheet. */
export const findServerRendered = (sheetKey: string) => ({
  jssStyles: getSSRJssStyles(sheetKey) || undefined,
  styleSettingsByType: getSSRStyleSettingByType(sheetKey) || undefined,
});

type RenderedSheets = Readonly<{
  /** The texts of the sheets by their keys. */
  styles: Readonly<Record<string, string>>;
  jssClassNames: Hashes;
  jssStyleSettings: Hashes;
  styleSettingsByTypes: Hashes;
  hashedValues: Readonly<Record<string, unknown>>;
}>;

/** Both texts stand inside elements of the page, which nothing in them may end. */
export function buildSSRStyleObjects({
  styles,
  jssClassNames,
  jssStyleSettings,
  styleSettingsByTypes,
  hashedValues,
}: RenderedSheets): Readonly<{ style: string; script: string }> {
  const tables = {
    SSR_JSS_STYLES: jssStyleSettings,
    SSR_JSS_CLASS_NAMES: jssClassNames,
    SSR_JSS_STYLE_SETTINGS_BY_TYPES: styleSettingsByTypes,
    SSR_JSS_HASHED_VALUES: hashedValues,
  };
  return {
    style: compress(Object.values(styles).join("")).replaceAll("</", "<\\/"),
    script: Object.entries(tables)
      .map(([name, table]) => `${name} = ${JSON.stringify(table).replaceAll("<", "\\u003c")};`)
      .join("\n"),
  };
}

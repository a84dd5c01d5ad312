import { compileSheet } from "korvessa-styles/sheets/compile";
import { presetOf, themeWith } from "korvessa-styles/styles/community-theme";
import { DEFAULT_SETTINGS_BY_THEME } from "korvessa-styles/styles/global/default-settings";
import type {
  SheetDefinition,
  StyleContext,
  StyleModule,
  StyleValues,
} from "korvessa-styles/styles/style-module";
import { computeStyles } from "korvessa-utilities/common/styles";
import type { ThemeChanges } from "korvessa-utilities/common/styles";
import type { ThemeKey } from "korvessa-utilities/constants/themes";

export type Surroundings = Readonly<{
  theme?: ThemeKey;
  isMobile?: boolean;
  /** What people have set: for the widget, for the group around it, and for the whole community. */
  own?: StyleValues;
  around?: StyleValues;
  community?: StyleValues;
  themeChanges?: ThemeChanges;
}>;

/** The style context of a widget of that type for which people have set these values, as a page has it. */
export function styleContextFor(
  module: StyleModule | undefined,
  {
    theme: name = "GREENCON",
    isMobile = false,
    own = {},
    around = {},
    community = {},
    themeChanges: userThemeSettings = {},
  }: Surroundings = {},
): StyleContext {
  const defaultThemeSettings = presetOf(name);
  const theme = themeWith(defaultThemeSettings, userThemeSettings);
  const forDefaults = { theme, isMobile, userThemeSettings };
  const defaultSettings = module?.()[name](forDefaults) ?? {};
  const layers = {
    userStyles: own,
    defaultStyles: defaultSettings,
    userHierarchyStyles: [around],
    userGlobalStyles: community,
    defaultGlobalStyles: DEFAULT_SETTINGS_BY_THEME[name](forDefaults),
  };
  const inherited = { onlyInherited: true, allInheritAndGlobalRules: true };
  return {
    defaultThemeSettings,
    userThemeSettings,
    theme,
    settings: computeStyles(layers),
    globalSettings: computeStyles({
      userGlobalStyles: community,
      defaultGlobalStyles: layers.defaultGlobalStyles,
    }),
    inheritedSettings: computeStyles(layers, inherited),
    userInheritedSettings: computeStyles(layers, { ...inherited, onlyUser: true }),
    defaultSettings,
    userSettings: own,
    currentTheme: name,
    isMobile,
  };
}

/** The sheet of such a widget. */
export const sheetOf = (module: StyleModule, surroundings: Surroundings = {}): SheetDefinition =>
  module("styles")[surroundings.theme ?? "GREENCON"](styleContextFor(module, surroundings));

/** The declarations of a sheet by their selectors. The class of a part is its name. */
export function rulesOf(sheet: SheetDefinition): Readonly<Record<string, string>> {
  const rules: Record<string, string> = {};
  const { text } = compileSheet(sheet, (part) => part);
  for (const [, selectors = "", declarations = ""] of text.matchAll(/([^{}]+)\{([^{}]*)\}/g))
    for (const selector of selectors.split(",")) rules[selector] = `${rules[selector] ?? ""}${declarations}`;
  return rules;
}

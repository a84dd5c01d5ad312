import type { Rule, SheetDefinition } from "korvessa-styles/sheets/definition";
import type { StyleContext, StyleValues } from "korvessa-utilities/common/styles";
import type { ThemeKey } from "korvessa-utilities/constants/themes";

export type { Rule, SheetDefinition } from "korvessa-styles/sheets/definition";
export type { StyleContext, StyleValues } from "korvessa-utilities/common/styles";

/**
 * What a builder is given: the style context, and the sheets that it composes where the caller has built them already.
 * Those that are missing the builder makes itself.
 */
export type Parts<Sheets extends object = object, Context = StyleContext> = Context &
  Readonly<Partial<Sheets>>;

/** The defaults are asked for before the settings are known. */
type DefaultsContext = Readonly<Pick<StyleContext, "theme" | "isMobile" | "userThemeSettings">>;

type ByTheme<Build> = Readonly<Record<ThemeKey, Build>>;

export type DefaultSettings = (context: DefaultsContext) => StyleValues;
export type StyleBuilder = (context: StyleContext) => SheetDefinition;

/** The defaults that all themes have in common, with those in which single themes differ laid over them. */
export function defaultSettings(
  base: DefaultSettings,
  differences: Partial<ByTheme<DefaultSettings>> = {},
): ByTheme<DefaultSettings> {
  const of = (theme: ThemeKey): DefaultSettings => {
    const differs = differences[theme];
    return differs ? (context) => ({ ...base(context), ...differs(context) }) : base;
  };
  return {
    GREENCON: of("GREENCON"),
    BIG_BUSINESS: of("BIG_BUSINESS"),
    BLUE_ROCK: of("BLUE_ROCK"),
    FUTURE_TECH: of("FUTURE_TECH"),
  };
}

/** One sheet for all themes: it differs by what the context holds. */
export const inEveryTheme = <Build>(build: Build): ByTheme<Build> => ({
  GREENCON: build,
  BIG_BUSINESS: build,
  BLUE_ROCK: build,
  FUTURE_TECH: build,
});

type DefaultsModule = ByTheme<DefaultSettings>;
type StylesModule = ByTheme<StyleBuilder>;

/** Gives a widget type's defaults, its styles, or both. */
export interface StyleModule {
  (kind?: "defaults"): DefaultsModule;
  (kind: "styles"): StylesModule;
  (kind: "all"): Readonly<{ styles: StylesModule; defaults: DefaultsModule }>;
}

export function styleModule(defaults: DefaultsModule, styles: StylesModule): StyleModule;
export function styleModule(defaults: DefaultsModule, styles: StylesModule): unknown {
  return (kind = "defaults") => {
    if (kind === "defaults") return defaults;
    return kind === "styles" ? styles : { styles, defaults };
  };
}

/** A sheet with these parts. */
export type SheetWith<Part extends string> = Readonly<Record<Part, Rule>>;

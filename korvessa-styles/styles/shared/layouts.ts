import type { Rule, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";

export const loadingBarStyles = (color: string | null | undefined, extra: Rule = {}): Rule => ({
  backgroundColor: color,
  height: 3,
  position: "absolute",
  zIndex: 200,
  ...extra,
});

/** The head of a page of lists; its loading bar lies over it. */
export const layoutHeader = ({
  settings,
}: Pick<StyleContext, "settings">): SheetWith<"loadingBar" | "headerWrap"> => ({
  loadingBar: loadingBarStyles(settings.buttonBackgroundColor),
  headerWrap: { zIndex: 199 },
});

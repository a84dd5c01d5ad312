import { backgroundOf, boxOf, contentBoxOf, fontOf } from "korvessa-styles/styles/building-blocks";
import { clearfix } from "korvessa-styles/styles/mixins";
import { layoutHeader } from "korvessa-styles/styles/shared/layouts";
import type { SheetDefinition, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";

/** The frame of a page: its head, its content and its foot below each other. */
export const pageLayout = (
  context: StyleContext,
): SheetWith<"@global" | "section" | "container" | "loadingBar" | "headerWrap"> => ({
  "@global": { ".group-layout": {} },
  section: {
    ...clearfix(),
    ...backgroundOf(context.settings),
    ...boxOf(context.settings),
    ...fontOf(context.settings),
    color: smartColor(context),
    textAlign: context.settings.alignment,
  },
  container: { ...clearfix(), ...contentBoxOf(context.settings), boxSizing: "border-box" },
  ...layoutHeader(context),
});

/** The same with a bar that stays at the lower edge of the screen, also where the page is shorter. */
export function pageLayoutWithBar(context: StyleContext): SheetDefinition {
  const { container, ...rest } = pageLayout(context);
  return {
    ...rest,
    container: {
      ...container,
      display: "flex",
      flexDirection: "column",
      minHeight: "100dvh",
      "& > .group-sticky-footer": { position: "sticky", bottom: 0, marginTop: "auto" },
    },
  };
}

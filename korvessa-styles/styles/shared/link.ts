import { fontFor } from "korvessa-styles/styles/building-blocks";
import type { SheetWith, StyleContext } from "korvessa-styles/styles/style-module";

export const link = ({ settings }: Pick<StyleContext, "settings">): SheetWith<"link"> => ({
  link: {
    ...fontFor("link", settings),
    color: settings.linkFontColor,
    "&:focus": { outlineColor: settings.linkFontColor },
    "&:hover": { textDecoration: "underline" },
  },
});

export default link;

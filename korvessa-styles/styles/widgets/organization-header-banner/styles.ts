import { boxOf, contentBoxOf, heightsOf } from "korvessa-styles/styles/building-blocks";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

const organizationHeaderBanner = ({ settings }: StyleContext): SheetDefinition => ({
  "@global": {},
  section: { ...boxOf(settings), backgroundColor: settings.backgroundColor },
  container: { ...contentBoxOf(settings), ...heightsOf(settings) },
  banner: { display: "block", maxWidth: "100%", height: "auto" },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(organizationHeaderBanner);

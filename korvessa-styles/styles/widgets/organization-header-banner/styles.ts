import { boxOf, contentBoxOf, heightsOf } from "korvessa-styles/styles/building-blocks";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

const organizationHeaderBanner = ({ settings }: StyleContext): SheetDefinition => ({
  "@global": {},
  section: { ...boxOf(settings), backgroundColor: settings.backgroundColor },
  container: { ...contentBoxOf(settings), ...heightsOf(settings) },
  // All pictures are cut to this size, so their place is free before they come.
  banner: { display: "block", width: "100%", height: "auto", aspectRatio: "1170 / 145", objectFit: "cover" },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(organizationHeaderBanner);

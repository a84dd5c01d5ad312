import { eventColors } from "korvessa-communication/server/setup/event-colors";
import { presetOf, themeWith } from "korvessa-styles/styles/community-theme";

eventColors.provide(
  (community) => themeWith(presetOf(community.theme), community.getGlobalStyleSetting().theme ?? {}).colors,
);

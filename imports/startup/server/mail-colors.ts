/*
 * Answers with an event's colours, built from the preset of its theme and its global style
 * setting; an unknown community gets an empty object.
 */
import { eventColors } from "korvessa-communication/server/setup/event-colors";
import { presetOf, themeWith } from "korvessa-styles/styles/community-theme";
import { findStyledCommunity } from "korvessa-utilities/common/styles";

eventColors.provide((communityId) => {
  const community = findStyledCommunity(communityId);
  if (!community) return {};
  return themeWith(presetOf(community.theme), community.getGlobalStyleSetting().theme ?? {}).colors;
});

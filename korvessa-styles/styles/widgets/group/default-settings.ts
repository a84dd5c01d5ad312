/*
 * Starts from the defaults that groups share and centres the box with automatic margins at the
 * sides.
 */
import { groupDefaults } from "korvessa-styles/styles/shared/group";
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { margin } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(() => ({
  ...groupDefaults(),
  ...margin("0", "auto"),
}));

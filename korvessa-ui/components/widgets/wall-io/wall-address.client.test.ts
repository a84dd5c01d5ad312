/*
 * Checks the query that `wallAddress` builds, including the inverted header flag and the encoding
 * of a theme's name.
 */
import { expect, test } from "vitest";
import { settings } from "korvessa-platform/settings";
import { wallAddress } from "korvessa-ui/components/widgets/wall-io/wall-address";

const WALL = "https://wall.example.com/harbour";

test.each([
  [{}, undefined, ""],
  [{ hideHeader: true }, "partner", "show_header=0&partner_id=partner"],
  [{ noBackground: false, theme: "default" }, undefined, "nobackground=0"],
  [
    { theme: "night & day", notScrollable: true, autoScroll: false, videoAutoPlay: true },
    undefined,
    "theme=night+%26+day&notscrollable=1&autoscroll=0&videoautoplay=1",
  ],
])("of the settings %j the wall is told only what somebody has chosen", (wall, wallsIoPartnerId, query) => {
  // The settings object is shared by the cases, so each one sets the partner anew, even to
  // undefined, or an earlier partner would remain.
  Object.assign(settings.public, { wallsIoPartnerId });
  expect(wallAddress(WALL, wall)).toBe(`${WALL}?${query}`);
});

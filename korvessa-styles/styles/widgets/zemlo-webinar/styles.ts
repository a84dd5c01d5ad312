import { borderOf, heightsOf } from "korvessa-styles/styles/building-blocks";
import { flexCenter } from "korvessa-styles/styles/mixins";
import button from "korvessa-styles/styles/shared/button";
import link from "korvessa-styles/styles/shared/link";
import person from "korvessa-styles/styles/shared/person";
import {
  insetOnPhones,
  recordContainer,
  recordFrame,
  recordSection,
} from "korvessa-styles/styles/shared/record-page";
import { videoPicker } from "korvessa-styles/styles/shared/video";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** A live meeting inside its page: first the reception, then the player. */
const zemloWebinar = (context: StyleContext): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: { ...recordSection(context), ...borderOf(context.settings), ...heightsOf(context.settings) },
  container: {
    extend: [recordContainer(context), videoPicker(context)],
    ...insetOnPhones(context, ["title", "meta", "buttons", "aside", "reception"]),
  },
  ...recordFrame(context),
  ...button(context),
  ...link(context),
  ...person(context),
  reception: { ...flexCenter(), flexDirection: "column", gap: 20, padding: "30px 0", textAlign: "center" },
  player: {
    overflow: "hidden",
    aspectRatio: "16 / 9",
    "& > *, & iframe": { display: "block", width: "100%", height: "100%", border: "none" },
  },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(zemloWebinar);

/*
 * Makes the widget's style sheet from a style context. Shared blocks are spread or extended into
 * named rules, and the widget's own layout for the reception, its list and the player comes after
 * them. Where spread keys coincide the later one wins, so the section's borderColor has to stay
 * below recordSection and frameOf to override theirs. The page's background, worked out once,
 * steers both that border and the timer.
 */
import { frameOf, heightsOf } from "korvessa-styles/styles/building-blocks";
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
import { timerStyles } from "korvessa-styles/styles/shared/timer";
import { videoPicker } from "korvessa-styles/styles/shared/video";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { backgroundUnder, setOff, smartColor } from "korvessa-styles/styles/utils/helpers";

/** A live meeting inside its page: first the reception, then the player. */
function zemloWebinar(context: StyleContext): SheetDefinition {
  // May be empty, as both uses test it. The border then falls back to the settings' colour, and
  // the timer gets the empty value itself. A borderColor among the user's settings goes before
  // either.
  const ground = backgroundUnder(context);
  return {
    "@global": { ".group-layout": {} },
    section: {
      ...recordSection(context),
      ...frameOf(context),
      // The light line of its defaults would glare on a dark page.
      borderColor:
        context.userSettings.borderColor ??
        (ground ? setOff(ground, 0.07, 0.12) : context.settings.borderColor),
      ...heightsOf(context.settings),
    },
    container: {
      extend: [
        recordContainer(context),
        videoPicker(context),
        timerStyles({
          greyContrastBackground: ground && setOff(ground, 0.07, 0.05),
          fontSmartColor: smartColor(context),
        }),
      ],
      ...insetOnPhones(context, ["title", "meta", "buttons", "aside", "reception"]),
    },
    ...recordFrame(context),
    ...button(context),
    ...link(context),
    ...person(context),
    reception: {
      ...flexCenter(),
      flexDirection: "column",
      gap: 20,
      padding: "30px 0",
      textAlign: "center",
      // Very long words are broken, not cut.
      "& > *": { boxSizing: "border-box", maxWidth: "100%" },
    },
    list: {
      display: "flex",
      flexWrap: "wrap",
      justifyContent: "center",
      gap: 20,
      margin: 0,
      padding: 0,
      listStyle: "none",
    },
    item: { width: 160 },
    player: {
      overflow: "hidden",
      aspectRatio: "16 / 9",
      "& > *, & iframe": { display: "block", width: "100%", height: "100%", border: "none" },
    },
  };
}

/**
 * The function is handed over uncalled, since it needs a context before it can work out colours
 * and heights.
 */
export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(zemloWebinar);

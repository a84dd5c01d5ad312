/*
 * Lays out a countdown as a row of number boxes, 55 by 50 with centred digits, in colours that the
 * caller hands in.
 */
import { flexCenter } from "korvessa-styles/styles/mixins";
import type { Rule } from "korvessa-styles/styles/style-module";

/**
 * Keys may be left out or hold undefined, so settings without these colours can be passed on.
 */
type Colors = Readonly<{ greyContrastBackground?: string | undefined; fontSmartColor?: string | undefined }>;

/** A countdown. */
export const timerStyles = ({ greyContrastBackground, fontSmartColor }: Colors): Rule => ({
  "& .content-wrapper": flexCenter(),
  "& .timer-wrapper": { display: "flex", gap: 10 },
  "& .timer-box .number-content": {
    ...flexCenter(),
    width: 55,
    height: 50,
    borderRadius: 2,
    backgroundColor: greyContrastBackground,
    color: fontSmartColor,
    fontSize: 30,
    fontWeight: "bold",
  },
  "& .timer-box .number-label": { marginTop: 5, fontSize: 11, fontWeight: "bold", textAlign: "center" },
});

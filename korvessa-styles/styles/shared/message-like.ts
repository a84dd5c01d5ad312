import { buttonReset } from "korvessa-styles/styles/mixins";
import type { Rule, StyleValues } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";

/** The control by which members like a message. */
export const messageLike = ({ fontColor, fontSize }: StyleValues): Rule => ({
  "& .message_like": {
    ...buttonReset(),
    color: fontColor,
    fontSize: calc(`${fontSize} - 1`),
    cursor: "pointer",
    "& i": { width: calc(`${fontSize} + 1`) },
    "&:hover i, &.m-active i": { fontWeight: "600" },
  },
});

import { margin, padding, width } from "korvessa-styles/styles/style-settings-helpers";
import type { StyleValues } from "korvessa-styles/styles/style-module";

/** A group takes no room of its own unless somebody gives it some. */
export const groupDefaults = (): StyleValues => ({
  ...width("none"),
  ...padding("0"),
  ...margin("0"),
  minHeight: "0",
});

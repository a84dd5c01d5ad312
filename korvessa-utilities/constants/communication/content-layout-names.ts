import { table } from "../table";

/** The two content layouts that every community has. */
export const CONTENT_LAYOUT_NAMES = table({
  STANDARD_CAMPAIGN: "Standard Campaign",
  KORVESSA_CAMPAIGN: "Korvessa Campaign",
});

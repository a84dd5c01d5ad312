import { table } from "./table";

/** The sizes that the rich-text editor offers, smallest first. */
export const STYLE_SETTING_FONT_SIZES = table([
  "8px",
  "9px",
  "10px",
  "11px",
  "12px",
  "14px",
  "16px",
  "18px",
  "20px",
  "24px",
  "28px",
  "32px",
  "36px",
  "48px",
  "60px",
  "72px",
]);

export const HEX_COLOR_REGEX = "#[0-9a-f]{3}|#(?:[0-9a-f]{2}){2,4}";
export const RGBA_COLOR_REGEX = "(rgb|hsl)a?\\((-?\\d+%?[,\\s]+){2,3}[\\d\\.]+%?\\)";
export const WORDS_COLOR_REGEX = "transparent|inherit|initial|unset";

/** A colour as a style sheet has it: hexadecimal, functional, or one of the words that stand for a colour. */
export const colorRegEx = new RegExp(`^(${HEX_COLOR_REGEX}|${RGBA_COLOR_REGEX}|${WORDS_COLOR_REGEX})$`, "i");

/** Finds a document's id inside a longer text, as group 1. */
export const captureMongoIdRegEx = /\b([23456789ABCDEFGHJKLMNPQRSTWXYZabcdefghijkmnopqrstuvwxyz]{17})\b/;

import { isPlainObject, mapValues, result } from "korvessa-vendor/lodash";

/** The first characters of a text. One that takes two places, as most pictures do, is never cut in half. */
export const firstOf = (text: string, length: number): string =>
  text.slice(0, Math.max(0, length)).replace(/[\uD800-\uDBFF]$/, "");

type TrimOptions = { limit?: number; elipsis?: boolean };

/** Cuts a text of `limit` characters or more, so that it fits with the dots behind it. */
export function trim(text: string, options?: TrimOptions): string;
export function trim<Text extends string | null | undefined>(
  text: Text,
  options?: TrimOptions,
): Text | string;
export function trim(
  text: string | null | undefined,
  { limit = 60, elipsis = true }: TrimOptions = {},
): string | null | undefined {
  if (!text || text.length < limit) return text;
  return firstOf(text, limit - 3) + (elipsis ? "..." : "");
}

export const removeQuotes = (text: string): string => text.replace(/["']/g, "");

export const parseDigits = (text: string): string => text.replace(/\D/g, "");

export const emptyIfNull = <Value>(value: Value | null | undefined): Value | "" => value ?? "";

/**
 * Fills every "{name}" of the template. Names are read in lower case, as paths into the values; a function
 * found there is called; what is missing becomes the empty text.
 */
export const interpolate = (template: string | null | undefined, values: object): string =>
  emptyIfNull(template).replace(/\{([^{}]+)\}/g, (_, name: string) => {
    const path = name.toLowerCase().split(".");
    // Every object has these; none of them is a value.
    if (path.some((step) => step in Object.prototype)) return "";
    return String(emptyIfNull(result(values, path)));
  });

/**
 * Replaces a text until it no longer occurs, also where a replacement and its neighbours form it anew. When
 * the replacement contains it, each occurrence is replaced once.
 */
export function replaceAll(text: string, search: string, replacement: string): string {
  if (search === replacement || search === "") return text;
  if (replacement.includes(search)) return text.split(search).join(replacement);
  let done = text;
  let at = done.indexOf(search);
  while (at >= 0) {
    done = done.slice(0, at) + replacement + done.slice(at + search.length);
    // Before this place nothing has changed, so the next occurrence cannot begin earlier.
    at = done.indexOf(search, Math.max(0, at - search.length + 1));
  }
  return done;
}

/** The value with every text in its lists and plain objects trimmed. */
export function recursiveTrim<Value>(value: Value, trimText?: (text: string) => string): Value;
export function recursiveTrim(value: unknown, trimText = (text: string) => text.trim()): unknown {
  if (typeof value === "string") return value && trimText(value);
  if (Array.isArray(value)) return value.map((item: unknown) => recursiveTrim(item, trimText));
  if (typeof value === "object" && value !== null && isPlainObject(value)) {
    return mapValues(value, (item: unknown) => recursiveTrim(item, trimText));
  }
  return value;
}

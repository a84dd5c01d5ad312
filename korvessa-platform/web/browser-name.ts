/** Browsers call themselves by the names of others too: the first row that fits counts. */
const BROWSERS: readonly (readonly [RegExp, string])[] = [
  [/\b(?:edg|edge|edga|edgios)\//i, "edge"],
  [/\b(?:opr|opera)\//i, "opera"],
  [/\bsamsungbrowser\//i, "samsung"],
  [/\b(?:firefox|fxios)\//i, "firefox"],
  [/\b(?:chrome|crios|chromium)\//i, "chrome"],
  [/\bsafari\//i, "safari"],
  [/\b(?:msie |trident\/)/i, "ie"],
];

/** The name of the browser in lower case; a robot's own name, as in "googlebot"; else "other". */
export function browserName(userAgent: string): string {
  const robot = /[a-z]{0,40}bot\b/i.exec(userAgent)?.[0];
  if (robot) return robot.toLowerCase();
  return BROWSERS.find(([pattern]) => pattern.test(userAgent))?.[1] ?? "other";
}

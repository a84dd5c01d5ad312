import { decode } from "korvessa-vendor/html-entities";

/** Elements whose content is not text of the page. */
const UNREAD = ["script", "style", "template", "noscript", "mj-head", "mj-style"];

const TAG_NAME = /<\/?([a-z][^\s/>]*)/iy;
/** To the end of a tag; a ">" within quotes does not end it. */
const TAG_REST = /(?:[^>"']|"[^"]*"|'[^']*')*>/y;

function matchAt(pattern: RegExp, text: string, at: number): RegExpExecArray | null {
  pattern.lastIndex = at;
  return pattern.exec(text);
}

/** The place after what begins at `from`; the end of the text when it never ends. */
function after(text: string, end: string, from: number): number {
  const at = text.indexOf(end, from);
  return at < 0 ? text.length : at + end.length;
}

function endOfContent(html: string, name: string, from: number): number {
  const end = new RegExp(`</${name}[\\s/>]`, "gi");
  return matchAt(end, html, from)?.index ?? html.length;
}

/**
 * The text of HTML, read once from start to end without building a tree. `replaceTag` says what stands for a tag;
 * entities are resolved, so the result is text and has to be escaped where it becomes HTML again.
 */
export function readHtmlText(html: string, replaceTag: (name: string) => string): string {
  let text = "";
  let at = 0;
  while (at < html.length) {
    const open = html.indexOf("<", at);
    if (open < 0) break;
    text += html.slice(at, open);
    const name = matchAt(TAG_NAME, html, open)?.[1]?.toLowerCase();
    if (name !== undefined) {
      at = matchAt(TAG_REST, html, open)?.[0].length ?? 0;
      at = at > 0 ? open + at : after(html, ">", open);
      if (UNREAD.includes(name) && html[open + 1] !== "/") at = endOfContent(html, name, at);
      text += replaceTag(name);
    } else if (html.startsWith("<!--", open)) at = after(html, "-->", open + 4);
    else if (/[!?/]/.test(html[open + 1] ?? "")) at = after(html, ">", open);
    else {
      text += "<";
      at = open + 1;
    }
  }
  return decode(text + html.slice(at));
}

/** The text of HTML with its tags taken out and all else left as it is. */
export const stripHtmlSimple = (html: string | null | undefined): string =>
  readHtmlText(html ?? "", () => "");

const BLOCKS =
  /^(?:address|article|blockquote|br|dd|div|dl|dt|figure|h[1-6]|hr|li|ol|p|pre|section|t[dhr]|table|ul|mj-.+)$/;

/** The plain text of HTML as a reader sees it: one line for each paragraph, no needless blanks. */
export function stripHtml(html: string | null | undefined): string {
  const text = readHtmlText((html ?? "").replace(/\s+/g, " "), (name) => (BLOCKS.test(name) ? "\n" : ""));
  return text
    .split("\n")
    .map((line) => line.replace(/[\s\u00a0]+/g, " ").trim())
    .filter((line) => line !== "")
    .join("\n");
}

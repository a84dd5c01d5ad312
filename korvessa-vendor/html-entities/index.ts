import * as library from "html-entities";

const isServer = KORVESSA_SIDE === "server";

/** A browser knows all entities itself: the library's list would be the larger part of many a page's scripts. */
function decodeInBrowser(text: string): string {
  if (!text.includes("&")) return text;
  const field = document.createElement("textarea");
  // Within this element only entities are read; a line break at its very beginning would be left out.
  field.innerHTML = `.${text.replaceAll("<", "&lt;")}`;
  return field.textContent.slice(1);
}

const ESCAPES: Readonly<Record<string, string>> = {
  "<": "&lt;",
  ">": "&gt;",
  "&": "&amp;",
  '"': "&quot;",
  "'": "&apos;",
};

/** The text that HTML with entities stands for. */
export const decode = (text: string): string => (isServer ? library.decode(text) : decodeInBrowser(text));

/** A text as it may stand in HTML, also within quotes. */
export const encode = (text: string): string =>
  text.replace(/[<>&"']/g, (character) => ESCAPES[character] ?? character);

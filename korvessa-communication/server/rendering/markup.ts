/** An element of e-mail markup. What lies between such elements is HTML, kept as it was written. */
export type Element = Readonly<{
  name: string;
  /** By their names in lower case, as an editor may have written them. */
  attributes: Readonly<Record<string, string>>;
  children: Markup[];
}>;

export type Markup = string | Element;

/** The tags of e-mail markup and of component tokens. A ">" within quotes ends none. */
const TAG = /<(\/?)(mjml|(?:mj|p)-[a-z-]+)((?:[^"'<>]|"[^"]*"|'[^']*')*)>/gi;
const ATTRIBUTE = /([\w-]+)\s*=\s*(?:"([^"]*)"|'([^']*)')/g;

function readAttributes(text: string): Record<string, string> {
  const attributes: Record<string, string> = Object.create(null);
  for (const [, name = "", double, single = ""] of text.matchAll(ATTRIBUTE))
    attributes[name.toLowerCase()] = double ?? single.replaceAll('"', "&quot;");
  return attributes;
}

/** Reads e-mail markup. An element that is never closed goes to the end of the one around it. */
export function parseMarkup(text: string): Markup[] {
  const root: Element = { name: "", attributes: {}, children: [] };
  const open = [root];
  const addText = (from: number, to?: number): void => {
    const piece = text.slice(from, to);
    if (piece) open.at(-1)?.children.push(piece);
  };
  let end = 0;
  for (const { 0: tag, 1: slash, 2: given = "", 3: rest = "", index } of text.matchAll(TAG)) {
    addText(end, index);
    end = index + tag.length;
    const name = given.toLowerCase();
    if (slash) {
      const place = open.findLastIndex((element) => element.name === name);
      if (place > 0) open.splice(place);
      continue;
    }
    const element: Element = { name, attributes: readAttributes(rest), children: [] };
    open.at(-1)?.children.push(element);
    if (!rest.trimEnd().endsWith("/")) open.push(element);
  }
  addText(end);
  return root.children;
}

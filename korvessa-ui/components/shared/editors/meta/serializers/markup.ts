const ESCAPES: Readonly<Record<string, string>> = { "&": "&amp;", "<": "&lt;", ">": "&gt;" };

/** Quotes stay as they are typed: not every mail program knows their entities. */
export const escapeText = (text: string): string =>
  text.replace(/[&<>]/g, (character) => ESCAPES[character] ?? "");

const escapeAttribute = (value: string): string => escapeText(value).replaceAll('"', "&quot;");

type Value = string | number | boolean | null | undefined;
export type Attributes = Readonly<Record<string, Value>>;

const VOID = new Set(["br", "hr", "img"]);

/** An element with the attributes that have a value, in their order. The children are written already. */
export function writeElement(tag: string, attributes: Attributes, ...children: readonly string[]): string {
  const written = Object.entries(attributes)
    .filter(([, value]) => value !== undefined && value !== null && value !== false)
    .map(([name, value]) => ` ${name}="${escapeAttribute(String(value))}"`)
    .join("");
  return VOID.has(tag) ? `<${tag}${written}/>` : `<${tag}${written}>${children.join("")}</${tag}>`;
}

/** The text of a style attribute; nothing where no property has a value. */
export const writeStyle = (properties: Readonly<Record<string, string | undefined>>): string | undefined =>
  Object.entries(properties)
    .filter(([, value]) => value)
    .map(([name, value]) => `${name}:${value}`)
    .join(";") || undefined;

const DECLARATION = /([\w-]+)\s*:((?:[^;"'(]|"[^"]*"|'[^']*'|\([^)]*\))*)/g;

/** The properties of an element's style as they were written: a browser would write colours and fonts anew. */
export function readStyle(element: Element): Partial<Record<string, string>> {
  const properties: Partial<Record<string, string>> = {};
  for (const [, name = "", value = ""] of (element.getAttribute("style") ?? "").matchAll(DECLARATION))
    properties[name.toLowerCase()] = value.trim();
  return properties;
}

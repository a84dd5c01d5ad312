import { _console } from "korvessa-utilities/common/console";
import { parseHtml } from "korvessa-vendor/html-parser";
import { parse, type Root } from "korvessa-vendor/postcss";

/*
 * An administrator's own HTML and CSS, kept to one widget: names in both get the widget's namespace.
 */

/** With its own body tag in front, scripts and styles stay where they are written. */
const readBody = (html: string): HTMLElement => parseHtml(`<body>${html}`).body;

/** Attributes that name elements by their ids. */
const REFERENCES = ["for", "aria-labelledby", "aria-describedby", "aria-controls"];

function renameIds(body: HTMLElement, namespace: string): void {
  const elements = [...body.querySelectorAll("[id]")];
  const ids = new Set(elements.map(({ id }) => id));
  const renamed = (id: string): string => (ids.has(id) ? `${id}__${namespace}` : id);
  for (const element of elements) element.id = renamed(element.id);
  for (const name of REFERENCES)
    for (const element of body.querySelectorAll(`[${name}]`))
      element.setAttribute(name, (element.getAttribute(name) ?? "").split(/\s+/).map(renamed).join(" "));
  for (const link of body.querySelectorAll('a[href^="#"]'))
    link.setAttribute("href", `#${renamed((link.getAttribute("href") ?? "").slice(1))}`);
}

/** The markup in an element of the namespace's id. With `keepNames` its classes and ids stay as they are. */
export function namespaceHtml(namespace: string, html: string, keepNames = false): string {
  const body = readBody(html);
  if (!keepNames) {
    for (const element of body.querySelectorAll("[class]")) {
      element.setAttribute("class", [...element.classList].map((name) => `${name}__${namespace}`).join(" "));
    }
    renameIds(body, namespace);
  }
  const container = body.ownerDocument.createElement("div");
  container.id = namespace;
  container.append(...body.childNodes);
  return container.outerHTML;
}

/** The markup with each link opening in the in-app browser, where there is one. */
export function replaceAnchorForPopUp(html: string): string {
  const body = readBody(html);
  for (const link of body.querySelectorAll("a")) {
    const address = link.getAttribute("href") || link.getAttribute("src");
    if (address) link.setAttribute("onclick", `return PopUpBrowser(${JSON.stringify(address)})`);
  }
  return body.innerHTML;
}

/** Conditions in brackets, whose texts may hold dots, or the name of a class or an id. */
const NAMES = /\[[^\]]*\]|([.#](?:\\.|[\w-]|[^\0-\x7f])+)/g;

const renameIn = (selector: string, namespace: string): string =>
  selector.replace(NAMES, (part, name) => (name ? `${name}__${namespace}` : part));

function parseCss(css: string): Root | undefined {
  try {
    return parse(css);
  } catch (error) {
    // Somebody is in the middle of writing it: the widget shows without its styles.
    _console.warn("A widget's own style sheet can't be read", error);
    return undefined;
  }
}

/** The style sheet's plain rules, which reach only the elements that `namespaceHtml` has made with the same flag. */
export function namespaceCss(
  namespace: string,
  css: string | null | undefined,
  keepNames = false,
): string | undefined {
  const root = css ? parseCss(css) : undefined;
  if (!root) return undefined;
  root.walkComments((comment) => void comment.remove());
  root.walkAtRules((rule) => void rule.remove());
  root.walkRules((rule) => {
    const scope = rule.parent === root ? `#${namespace} ` : "";
    rule.selectors = rule.selectors.map(
      (selector) => `${scope}${keepNames ? selector : renameIn(selector, namespace)}`,
    );
  });
  return root.toString();
}

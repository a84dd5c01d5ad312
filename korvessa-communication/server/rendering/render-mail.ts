/*
 * Turns the text of a campaign and the layout around it into one HTML mail that still holds tags
 * for what differs from reader to reader. `renderMail` parses both into trees and gives them to a
 * single `MailWriter`, which writes the mail elements as tables and styled blocks, from the
 * outside inwards. The writer gathers the personal links while it writes, so the number in a
 * link's tag depends on the order of writing, and writing a tree twice would list its links twice.
 * `writeDocument` adds the head, the styles and the hidden preview.
 */
import { type Element, type Markup, parseMarkup } from "korvessa-communication/server/rendering/markup";

/** A link that is another for each reader, because it signs them in or lets them choose a new password. */
export type PersonalLink = Readonly<{ kind: "signIn" | "reset"; target?: string; path?: string }>;

/** An e-mail with tags in the places of what differs from reader to reader. */
export type MailTemplate = Readonly<{
  /**
   * Equal to `body` when the text is an e-mail of its own and goes into no layout.
   */
  html: string;
  /** The same without its frame, as the app shows what somebody was sent. */
  body: string;
  /** The tag `personal_link_0` stands for the first of them, and so on. */
  links: readonly PersonalLink[];
}>;

export const PERSONAL_LINK_TAG = "personal_link_";

/** Where a layout has the text of a campaign. */
export const CONTENT = /\{\{\s*content\s*\}\}/;

type Attributes = Readonly<Record<string, string | undefined>>;

/**
 * The lowest layer in `#attributesOf`: a value here holds until the document's `mj-attributes` or
 * the element itself names another.
 */
const USUAL: Readonly<Record<string, Attributes>> = {
  "mj-all": { "font-family": "Helvetica, Arial, sans-serif" },
  "mj-text": { padding: "10px 25px", "font-size": "16px", "line-height": "1.5", color: "#333333" },
  "mj-button": {
    padding: "10px 25px",
    "inner-padding": "10px 25px",
    "font-size": "16px",
    "background-color": "#333333",
    color: "#ffffff",
    "border-radius": "3px",
    align: "center",
  },
  "mj-image": { padding: "10px 25px", align: "center" },
  "mj-divider": { padding: "10px 25px", "border-color": "#cccccc", "border-width": "1px" },
  "mj-section": { padding: "20px 0" },
  "mj-spacer": { height: "20px" },
};

const TEXT_STYLES = [
  "font-family",
  "font-size",
  "font-weight",
  "font-style",
  "line-height",
  "color",
] as const;

/**
 * Missing and empty values fall away, while the string "0" counts as a value and stays. The result
 * begins with a space, so that it can stand right behind a tag's name: a padding of "0" and an
 * undefined colour give ` style="padding:0"`.
 */
const style = (values: Attributes): string => {
  const rules = Object.entries(values).filter(([, value]) => value);
  return rules.length > 0 ? ` style="${rules.map(([name, value]) => `${name}:${value}`).join(";")}"` : "";
};

const pickStyles = (attributes: Attributes, names: readonly string[]): Attributes =>
  Object.fromEntries(names.map((name) => [name, attributes[name]]));

const TABLE = 'role="presentation" width="100%" cellpadding="0" cellspacing="0" border="0"';

const textIn = (children: readonly Markup[]): string =>
  children.map((child) => (typeof child === "string" ? child : textIn(child.children))).join("");

const elementsIn = (children: readonly Markup[], name: string): Element[] =>
  children.flatMap((child) => {
    if (typeof child === "string") return [];
    // A match is not searched further, so an element inside another of the same name is left to
    // whoever handles the outer one.
    return child.name === name ? [child] : elementsIn(child.children, name);
  });

/** Writes e-mail markup as HTML that mail programs understand: tables and styles beside each element. */
class MailWriter {
  /**
   * The place in this list is the number in the link's tag, so entries must be neither sorted nor
   * removed.
   */
  readonly links: PersonalLink[] = [];
  readonly #defaults: Readonly<Record<string, Attributes>>;

  constructor(document: readonly Markup[]) {
    const own = elementsIn(document, "mj-attributes").flatMap(({ children }) => children);
    // Strings between the entries, such as line breaks, carry no defaults. Each pair is wrapped
    // twice because `flatMap` takes one level away and `fromEntries` needs the pairs whole.
    const given = own.flatMap((entry) => (typeof entry === "string" ? [] : [[entry.name, entry.attributes]]));
    // Of two entries with the same name the later replaces the earlier one whole; they are not
    // merged.
    this.#defaults = Object.fromEntries(given);
  }

  /** Of what stands in no element that names one. */
  get textColor(): string | undefined {
    return this.#attributesOf("mj-text")["color"];
  }

  #attributesOf(name: string, attributes: Attributes = {}): Attributes {
    // Later spreads win, so the document's `mj-all` beats even the usual values of a single
    // element: with the colour "#111111" there, text is no longer "#333333", unless `mj-text` or
    // the element names a colour too.
    const all = { ...USUAL["mj-all"], ...USUAL[name], ...this.#defaults["mj-all"], ...this.#defaults[name] };
    return { ...all, ...attributes };
  }

  write(children: readonly Markup[]): string {
    // Strings go out unchanged, so a tag such as `{{ content }}` lasts until it is filled in.
    return children.map((child) => (typeof child === "string" ? child : this.#element(child))).join("");
  }

  #element({ name, attributes, children }: Element): string {
    const all = this.#attributesOf(name, attributes);
    switch (name) {
      // The constructor and `writeDocument` fetch defaults, styles and preview from the tree
      // themselves; written here, they would show up as text.
      case "mj-head":
        return "";
      case "mj-section":
      case "mj-hero":
        return this.#section(all, children);
      case "mj-text":
      case "mj-table": {
        const styles = pickStyles(all, [...TEXT_STYLES, "padding"]);
        const content = this.write(children);
        const inner = name === "mj-table" ? `<table ${TABLE}>${content}</table>` : content;
        return `<div${style({ ...styles, "text-align": all["align"] })}>${inner}</div>`;
      }
      case "mj-button":
        return this.#button(attributes, attributes["href"] ?? "", children);
      case "mj-image":
        return this.#image(all);
      case "mj-divider": {
        const line = `${all["border-width"]} solid ${all["border-color"]}`;
        return `<div${style({ padding: all["padding"] })}><div${style({ "border-top": line })}></div></div>`;
      }
      case "mj-spacer":
        return `<div${style({ height: all["height"] })}></div>`;
      case "p-link-button":
        // With no attributes passed on, the look comes from the defaults of `mj-button` alone.
        return this.#button({}, attributes["href"] ?? "", children);
      case "p-auth-link-button":
        return this.#personalButton(
          { kind: "signIn", target: attributes["linkto"], path: attributes["pathto"] },
          children,
        );
      case "p-password-reset-link-button":
        return this.#personalButton({ kind: "reset" }, children);
      case "p-private-meeting-request":
        return this.#meetingRequest(children);
      default:
        // Plain containers such as `mjml`, and elements unknown here, lose their tags and keep
        // what they hold.
        return this.write(children);
    }
  }

  #section(all: Attributes, children: readonly Markup[]): string {
    const columns = elementsIn(children, "mj-column");
    // Three columns get 33% each. Without any column the divisor is 1 instead of 0.
    const width = `${Math.floor(100 / Math.max(1, columns.length))}%`;
    const cells = columns.map((column) => {
      const given = column.attributes;
      const styles = { "background-color": given["background-color"], padding: given["padding"] };
      // The media query in `STYLES` finds the cells by this class and puts them below each other
      // on narrow screens.
      const cell = `class="column" width="${given["width"] ?? width}" valign="top"`;
      return `<td ${cell}${style(styles)}>${this.write(column.children)}</td>`;
    });
    // A section without columns becomes a single cell with its children.
    const row = cells.join("") || `<td>${this.write(children)}</td>`;
    const frame = style({
      "max-width": "600px",
      margin: "0 auto",
      "background-color": all["background-color"],
    });
    const padding = style({ padding: all["padding"] });
    return `<div${frame}><table ${TABLE}><tr><td${padding}><table ${TABLE}><tr>${row}</tr></table></td></tr></table></div>`;
  }

  /**
   * `padding` keeps the distance around the button, while `inner-padding` makes the coloured link
   * itself larger.
   */
  #button(attributes: Attributes, address: string, children: readonly Markup[]): string {
    const all = this.#attributesOf("mj-button", attributes);
    const look = style({
      ...pickStyles(all, [...TEXT_STYLES, "background-color", "border-radius", "border"]),
      padding: all["inner-padding"],
      display: "inline-block",
      "text-decoration": "none",
    });
    const around = style({ padding: all["padding"], "text-align": all["align"] });
    return `<div${around}><a href="${address}" target="_blank"${look}>${textIn(children)}</a></div>`;
  }

  #personalButton(link: PersonalLink, children: readonly Markup[]): string {
    // `push` answers the new length, so the first link gets 1 - 1 = 0 and the address `{{
    // personal_link_0 }}`.
    const tag = `{{ ${PERSONAL_LINK_TAG}${this.links.push(link) - 1} }}`;
    return this.#button({}, tag, children);
  }

  #image(all: Attributes): string {
    const { src, alt = "", width, href, padding, align } = all;
    // A picture with a fixed width still shrinks on a narrower screen, and the automatic height
    // keeps its proportions.
    const look = style({ "max-width": "100%", width, height: "auto", border: "0" });
    const picture = `<img src="${src ?? ""}" alt="${alt}"${look} />`;
    const linked = href ? `<a href="${href}" target="_blank">${picture}</a>` : picture;
    return `<div${style({ padding, "text-align": align })}>${linked}</div>`;
  }

  /** What a private meeting is about, and the way to it for who was asked to come. */
  #meetingRequest(children: readonly Markup[]): string {
    const all = this.#attributesOf("mj-text");
    const lines = "<b>{{ meeting_name }}</b><br/>{{ meeting_starts_at }}<br/>{{ meeting_location }}";
    const text = `<div${style(pickStyles(all, [...TEXT_STYLES, "padding"]))}>${lines}</div>`;
    const label = textIn(children).trim() || "See the meeting";
    // The path remains a tag inside `links`, so it has to be filled in there and not in the HTML.
    return text + this.#personalButton({ kind: "signIn", path: "{{ message_path }}" }, [label]);
  }
}

/** Each block of a text has its own padding; readers' programs would add their margins. */
const STYLES = [
  ":root{color-scheme:light}body{margin:0}img{max-width:100%}",
  ".paragraph-node,.unordered-list-node,.ordered-list-node,.blockquote-node{margin:0}",
  ".blockquote-node{padding-left:12px;border-left:3px solid #ccc}",
  ".flow-node .pivot{margin:0 16px 8px 0}",
  '.flow-node[data-flow="right"] .pivot{margin:0 0 8px 16px}',
  ".table-node{width:100%;border-collapse:collapse}",
  ".table-cell-node{padding:8px;border:1px solid #ccc;vertical-align:top}",
  "@media(max-width:480px){.column{display:block!important;width:100%!important}}",
].join("");

/** A program with a dark setting would write white letters, and pale links, on the paper that we have coloured. */
const HEAD = [
  '<meta charset="utf-8"/><meta name="viewport" content="width=device-width"/>',
  '<meta name="color-scheme" content="light"/><meta name="supported-color-schemes" content="light"/>',
].join("");

function writeDocument(writer: MailWriter, document: readonly Markup[]): string {
  const [body] = elementsIn(document, "mj-body");
  const own = elementsIn(document, "mj-style").map(({ children }) => textIn(children));
  const preview = elementsIn(document, "mj-preview").map(({ children }) => textIn(children));
  const hidden = preview.map((text) => `<div style="display:none">${text}</div>`).join("");
  const look = style({
    margin: "0",
    "background-color": body?.attributes["background-color"],
    color: writer.textColor,
    "color-scheme": "light",
    // A long address or name would make the whole mail wider than a phone.
    "word-break": "break-word",
  });
  // The document's own styles come last and so win over ours where both weigh the same.
  const head = `${HEAD}<style>${[STYLES, ...own].join("")}</style>`;
  // Without an `mj-body` the whole document is written, and its head gives nothing.
  const content = writer.write(body ? body.children : document);
  return `<!doctype html><html><head>${head}</head><body${look}>${hidden}${content}</body></html>`;
}

/** Text that is an e-mail of its own and goes into no layout. */
const WHOLE = /<(?:mjml|html)[\s>]/i;

/** Makes an e-mail of a campaign's text and the layout around it, both in e-mail markup or HTML. */
export function renderMail(layout: string, content: string): MailTemplate {
  const text = parseMarkup(content);
  if (WHOLE.test(content)) {
    const writer = new MailWriter(text);
    // A text in HTML brings its own head and gets no second one; e-mail markup still needs it.
    const html = /<html[\s>]/i.test(content) ? writer.write(text) : writeDocument(writer, text);
    return { html, body: html, links: writer.links };
  }
  const frame = parseMarkup(layout);
  // Built from the layout, so that the elements of the text take over the layout's defaults.
  const writer = new MailWriter(frame);
  // Written before the layout, so the links of the text are numbered from 0 in `body` and `html`
  // alike. With one link in each, the text has 0 and the layout 1.
  const body = writer.write(text);
  // A function, because `replace` would read signs such as `$&` or `$$` in a plain string as
  // patterns.
  const html = writeDocument(writer, frame).replace(CONTENT, () => body);
  return { html, body, links: writer.links };
}

/*
 * Checks that rich text survives the way from stored markup to editor nodes and back. Fixed
 * samples, the templates of the system's messages and generated documents go through deserialize
 * and serialize, and what comes out must be the same string, down to the order of classes,
 * attributes and styles. ensureValidFormat has to leave such strings alone too. The generated
 * documents begin as nodes, so they are written and read once before that rule holds for them.
 */
import { buildSystemTemplates } from "korvessa-communication/server/setup/system-templates";
import { sanitizeHtmlFromText } from "korvessa-utilities/common/strip-html";
import { CONTENT_LAYOUT_NAMES } from "korvessa-utilities/constants/communication/content-layout-names";
import { parseHtml } from "korvessa-vendor/html-parser";
import type { MarkName, RichNode, TextRun } from "korvessa-vendor/slate/nodes";
import { expect, test } from "vitest";
import { ensureValidFormat } from "./ensure-valid-format";
import { EDITOR_SERIALIZERS } from "./serializers";

const { HTML, MJML } = EDITOR_SERIALIZERS;

/**
 * The content goes in as it stands, so it has to be escaped already, and whatever is given as more
 * has to begin with a blank.
 */
const paragraph = (content: string, more = ""): string =>
  `<p class="paragraph-node normal-paragraph-node" data-subtype="normal"${more}>${content}</p>`;
const image = '<img src="/a.png" alt="A &quot;b&quot;" class="image-node"/>';

/**
 * The values are in the very form that the HTML serializer writes. A sample with the same meaning
 * but another order of attributes, or with <br> for <br/>, would fail. The keys become the names
 * of the tests.
 */
const STORED: Readonly<Record<string, string>> = {
  "a heading with a font": `<h2 class="paragraph-node heading2-paragraph-node m-soft-break" data-subtype="heading2" style="color:#FF0000;font-family:'Open Sans', serif;font-size:18px;text-align:center">A &amp; B</h2>`,
  "marks in the order in which they were set": paragraph(
    "<em><b>a</b></em><b><em>b</em></b> <sub><sup>c</sup></sub>",
  ),
  "a font within bold text": paragraph(
    `<b><span data-font="true" style="background-color:rgba(1, 2, 3, 0.5);color:#ABCDEF;font-family:Arial;font-size:12px">x</span></b>`,
  ),
  "a line break, and blanks": paragraph("one  two<br/><br/>three "),
  nothing: paragraph(""),
  "a nested list": `<ol class="ordered-list-node"><li class="list-item-node heading1-paragraph-node bold-node underline-node" style="text-align:right;color:red" data-paragraph-subtype="heading1">a</li><ul class="unordered-list-node"><li class="list-item-node">b</li></ul></ol>`,
  "a table": `<table class="table-node"><tr class="table-row-node"><td class="table-cell-node">bare</td><td class="table-cell-node">${paragraph("b")}${paragraph("c")}</td></tr></table>`,
  "a quotation, and a rule": `<blockquote class="blockquote-node">${paragraph("a")}</blockquote><hr class="thematic-change-node"/>`,
  "a floating picture": `<div class="flow-node" data-flow="left"><div class="pivot" style="float:left">${image}</div></div>`,
  "a picture within a text": paragraph(`a${image}b`),
  "a limited picture with a link": `<a class="image-linked-node" href="/b" target="_blank"><img src="/a.png" class="image-node" data-restrict="true" style="text-align:center;max-width:100%;max-height:300px"/></a>`,
  attachments: `${paragraph("a")}<img src="/a.png" id="attachment-0" class="image-node" style="display:none"/>`,
  "a picture with an id of its own": paragraph('<img src="/a.png" id="x7" class="image-node"/>'),
  "a picture that says nothing": paragraph('<img src="/a.png" alt="" class="image-node"/>'),
  "a token with an option that was emptied": `${paragraph("a")}<p-link-button href="">Go</p-link-button>`,
  links: paragraph(
    '<a class="editor-link" href="/a?b=1&amp;c" target="_blank"><b>a</b></a><a class="editor-link">b</a>',
  ),
  "blocks that are aligned": `<div class="alignment-node" style="text-align:right">${paragraph("a")}</div>`,
  tokens: `${paragraph("<b>Dear {{ community_name }}</b> {{ nobody }}")}<p-link-button href="{{ message_url }}">Go &amp; see</p-link-button>`,
};

test.each(Object.entries(STORED))("%s can be opened and saved without a change", (_, stored) => {
  expect(ensureValidFormat(stored)).toBe(stored);
  expect(HTML.serialize(HTML.deserialize(stored))).toBe(stored);
});

// The two samples with a component token, found by "<p-", are left out. The others are compared
// with the parser's own output instead of the stored string, because innerHTML writes <br/> as
// <br>.
test.each(Object.entries(STORED).filter(([, stored]) => !stored.includes("<p-")))(
  "%s is shown as it was written",
  (_, stored) => expect(sanitizeHtmlFromText(stored)).toBe(parseHtml(stored).body.innerHTML),
);

// The paragraph ends the first run of items: a and b share one list, c stays between, and d gets a
// list of its own instead of joining the first.
test("items that stand in no list get one, and another behind other text", () => {
  const item = (text: string): string => `<li class="list-item-node">${text}</li>`;
  const list = (items: string): string => `<ul class="unordered-list-node">${items}</ul>`;
  const stored = item("a") + item("b") + paragraph("c") + item("d");
  expect(HTML.serialize(HTML.deserialize(stored))).toBe(
    list(item("a") + item("b")) + paragraph("c") + list(item("d")),
  );
});

test("every template of the system's own messages can be opened and saved without a change", () => {
  const layouts = [{ _id: "layout", name: CONTENT_LAYOUT_NAMES.STANDARD_CAMPAIGN }];
  const texts = buildSystemTemplates("community", layouts).map(
    ({ longFormContent }) => longFormContent.content,
  );
  // Without this, an empty list of templates would pass, as the loop would have nothing to
  // compare.
  expect(texts.length).toBeGreaterThan(15);
  for (const text of texts) {
    expect(ensureValidFormat(text)).toBe(text);
    expect(MJML.serialize(MJML.deserialize(text))).toBe(text);
  }
});

/** Documents of all kinds of nodes, the same ones in each run. */
function randomDocument(seed: number): RichNode[] {
  // All choices come from this one number, so the order of the calls is a part of the result: one
  // more draw anywhere changes what follows it. The seed must not be 0, which would stay 0 for
  // ever.
  let state = seed;
  const below = (limit: number): number => {
    // The product stays far below the largest exact integer, so no digits are lost. Seed 1 gives
    // 48271 first, and 48271 % 3 is 1, so that document has 1 + 1 = 2 blocks.
    state = (state * 48_271) % 2_147_483_647;
    return state % limit;
  };
  // The check is for null and undefined only, so an empty string is a valid choice. An empty list
  // of items ends in the error, since a remainder by 0 is NaN and finds no item.
  const pick = <Item>(...items: readonly Item[]): Item => items[below(items.length)] ?? fail();
  const fail = (): never => {
    throw new Error("Nothing to choose from");
  };
  // Makes one to three items, never none, so no node made with it is left without children.
  const many = <Item>(make: () => Item): Item[] => Array.from({ length: 1 + below(3) }, make);
  const marks: readonly MarkName[] = [
    "bold",
    "italic",
    "underline",
    "strikethrough",
    "superscript",
    "subscript",
  ];
  // The texts hold what is easily lost on the way: several blanks, a line break, characters that
  // need escaping, a no-break space, a token, and the markup of a component as mere text. Each
  // mark is set in about one of four cases, and a condition that fails spreads false, which adds
  // no key.
  const text = (): TextRun => ({
    text: pick("a", " b  c", 'x < "y" & z\n', "{{ community_name }}", "ü\u00a0", "<p-link-button>", "'"),
    ...Object.fromEntries(marks.filter(() => below(4) === 0).map((mark) => [mark, true])),
    ...(below(4) === 0 && { font: { color: "#AbC", family: "'Own Sans', serif" } }),
  });
  // Slate wants a text inside every element, so a picture carries an empty one.
  const image = (): RichNode => ({
    type: "image",
    src: "/a?b=1&c",
    alt: pick("", 'a "b"'),
    children: [{ text: "" }],
  });
  // The choice is among functions, and only the chosen one is called, so the others draw no
  // numbers. Three of the five entries are texts, which makes these the most frequent.
  const inline = (): RichNode =>
    pick<() => RichNode>(
      text,
      text,
      text,
      () => ({ type: "link", href: "/x", children: many(text) }),
      () => ({
        ...image(),
        inline: true,
      }),
    )();
  const paragraph = (): RichNode => ({
    type: "paragraph",
    subtype: pick("normal", "heading1", "heading4"),
    ...(below(3) === 0 && { alignment: "center", softBreak: true }),
    children: many(inline),
  });
  // About one list in three has another one inside, placed behind the item as its sibling and not
  // within it, as in the nested sample above.
  const list = (): RichNode => ({
    type: pick("ordered-list", "unordered-list"),
    children: [
      { type: "list-item", bold: true, children: many(inline) },
      ...(below(3) === 0 ? [list()] : []),
    ],
  });
  // The cells of a table are filled by this same function, so they can hold lists, pictures and
  // further tables.
  const block = (): RichNode =>
    pick<() => RichNode>(
      paragraph,
      paragraph,
      list,
      image,
      () => ({ type: "blockquote", children: many(paragraph) }),
      () => ({ type: "flow", flow: "left", children: [image()] }),
      () => ({ type: "thematic-change", children: [{ text: "" }] }),
      () => ({
        type: "table",
        children: many(() => ({
          type: "table-row",
          children: many(() => ({ type: "table-cell", children: many(block) })),
        })),
      }),
    )();
  return many(block);
}

test("what has been written once is written the same after each reading", () => {
  for (let seed = 1; seed <= 30; seed++)
    for (const serializer of [HTML, MJML]) {
      // The document is made anew for each serializer, but the same seed gives the same one.
      const written = serializer.serialize(randomDocument(seed));
      // Tokens that are written out in a text become elements when they are read first.
      const stored = serializer.serialize(serializer.deserialize(written));
      expect(ensureValidFormat(stored)).toBe(stored);
      expect(serializer.serialize(serializer.deserialize(stored))).toBe(stored);
      // Read without tokens, a placeholder in a text stays plain text, so even the first written
      // form has to come back unchanged here.
      expect(serializer.serialize(serializer.deserialize(written, { withTokens: false }))).toBe(written);
    }
});

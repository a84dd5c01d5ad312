import { buildSystemTemplates } from "korvessa-communication/server/setup/system-templates";
import { CONTENT_LAYOUT_NAMES } from "korvessa-utilities/constants/communication/content-layout-names";
import { expect, test } from "vitest";
import { ensureValidFormat } from "./ensure-valid-format";
import { EDITOR_SERIALIZERS } from "./serializers";

const { HTML, MJML } = EDITOR_SERIALIZERS;

const paragraph = (content: string, more = ""): string =>
  `<p class="paragraph-node normal-paragraph-node" data-subtype="normal"${more}>${content}</p>`;
const image = '<img src="/a.png" alt="A &quot;b&quot;" class="image-node"/>';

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

test("every template of the system's own messages can be opened and saved without a change", () => {
  const layouts = [{ _id: "layout", name: CONTENT_LAYOUT_NAMES.STANDARD_CAMPAIGN }];
  const texts = buildSystemTemplates("community", layouts).map(
    ({ longFormContent }) => longFormContent.content,
  );
  expect(texts.length).toBeGreaterThan(15);
  for (const text of texts) {
    expect(ensureValidFormat(text)).toBe(text);
    expect(MJML.serialize(MJML.deserialize(text))).toBe(text);
  }
});

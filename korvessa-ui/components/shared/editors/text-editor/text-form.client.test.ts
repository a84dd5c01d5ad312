/*
 * Checks how typed text, its stored form and its pictures turn into one another. The first tests
 * go through `serializeEditorText` and back, the next reads stored markup that the text editor
 * would not write itself, and the last looks only at the links that `writeAddresses` makes.
 */
import { writeAddresses } from "korvessa-ui/components/shared/editors/text-editor/addresses";
import { parseHtml } from "korvessa-vendor/html-parser";
import { expect, test } from "vitest";
import { deserializeEditorText, readImages, serializeEditorText, serializeImages } from "./text-form";

/**
 * Must match `wrapInParagraph` to the letter, since stored texts are compared as strings.
 */
const line = (html: string): string =>
  `<p class="paragraph-node normal-paragraph-node" data-subtype="normal">${html}</p>`;
/**
 * Both arguments are put in as they are, so a case has to write "&" as "&amp;" itself.
 */
const link = (href: string, text: string, target = "_blank"): string =>
  `<a href="${href}" target="${target}">${text}</a>`;

// Each case has a name, the typed text and the content of each expected paragraph.
test.each([
  [
    "two lines with an address",
    "See\nhttps://a.example.org/b?c=1&d=2 now",
    ["See", `${link("https://a.example.org/b?c=1&amp;d=2", "https://a.example.org/b?c=1&amp;d=2")} now`],
  ],
  ["a bare host", "on fair.de today", [`on ${link("https://fair.de", "fair.de")} today`]],
  [
    "an e-mail address",
    "ask ann@mail.fair.org!",
    [`ask ${link("mailto:ann@mail.fair.org", "ann@mail.fair.org")}!`],
  ],
  [
    "typed markup",
    '<img src=x onerror="a()"> & <b>me</b>',
    ['&lt;img src=x onerror="a()"&gt; &amp; &lt;b&gt;me&lt;/b&gt;'],
  ],
  [
    "a typed token",
    "<p-link-button>Go</p-link-button> {{ first_name }}",
    ["&lt;p-link-button&gt;Go&lt;/p-link-button&gt; {{ first_name }}"],
  ],
  ["a script that looks like an address", "javascript://a.de/?%0Aalert", ["javascript://a.de/?%0Aalert"]],
  ["empty lines", "a\n\n\nb\n", ["a", "", "", "b", ""]],
])("%s is stored as text, and comes back as it was typed", (_, typed, lines) => {
  const stored = serializeEditorText(typed);
  if (lines) expect(stored).toBe(lines.map(line).join(""));
  // The way back must give the very text, with its empty lines and typed markup.
  expect(deserializeEditorText(stored)).toBe(typed);
});

test("pictures stay behind the text, and cannot break out of their paragraph", () => {
  // The second picture has quotes and angle brackets in its id and address, which would end the
  // attribute or the tag if they were written unescaped.
  const images = [
    { id: "one", src: "https://files.example/a.png" },
    { id: 'x"><script>', src: 'y" onerror="alert(1)' },
  ];
  // "Hello\n" is split into "Hello" and "", so an empty paragraph stands before the pictures.
  const stored = serializeEditorText(serializeImages("Hello\n", images));
  expect(stored).toBe(
    [
      line("Hello"),
      line(""),
      line('<img id="one" class="image-node" src="https://files.example/a.png"/>'),
      line('<img id="x&quot;&gt;&lt;script&gt;" class="image-node" src="y&quot; onerror=&quot;alert(1)"/>'),
    ].join(""),
  );
  // Paragraphs with only a picture give no line; "Hello" and "" are joined to "Hello\n" again.
  expect(deserializeEditorText(stored)).toBe("Hello\n");
  expect(readImages(stored)).toEqual(images);
});

test("whatever stands in a stored text gives its words", () => {
  const list =
    '<ul class="unordered-list-node"><li class="list-item-node">one</li><li class="list-item-node"><b>two</b></li></ul>';
  // A `<br/>` breaks the line within its paragraph, an empty paragraph stays an empty line, each
  // list item is a line, and "bo" and "ld" join without a blank.
  expect(deserializeEditorText(`${line("a<br/>b")}${line("")}${list}${line("<b>bo</b>ld")}`)).toBe(
    "a\nb\n\none\ntwo\nbold",
  );
  expect(deserializeEditorText("Just text")).toBe("Just text");
  expect(deserializeEditorText("<p>One</p><p>Two <i>x</i></p>")).toBe("One\nTwo x");
  expect(deserializeEditorText("")).toBe("");
});

// The second entry holds the expected link targets in their order; an empty list means that
// nothing becomes a link. "quay.In" is taken for the start of a sentence because of its capital,
// while "Quay.in" is a host.
test.each([
  [
    "Call: https://call.example/l/19%3ameeting_x%40v2/0?a=%7b1%7d.",
    ["https://call.example/l/19%3ameeting_x%40v2/0?a=%7b1%7d"],
  ],
  ["(https://map.example/@59.9,10.7,12z/a+b!3), ok", ["https://map.example/@59.9,10.7,12z/a+b!3"]],
  ["see https://wiki.example/Köln_(city)!", ["https://wiki.example/Köln_(city)"]],
  ["https://a.example/@ann.de,https://b.example", ["https://a.example/@ann.de", "https://b.example"]],
  [
    "www.map.de/@59.9,10 or harbour.events, agenda.app",
    ["https://www.map.de/@59.9,10", "https://harbour.events", "https://agenda.app"],
  ],
  ["ftp://a.de and https://, Node.js", []],
  ["Meet at the quay.In spring it is dry.We go by boat, see Quay.in", ["https://Quay.in"]],
])("the addresses in %j lead where they should", (typed, addresses) => {
  // Parsing the result undoes the escaping, so the targets can be compared in their plain form.
  const links = parseHtml(writeAddresses(typed)).querySelectorAll("a[target=_blank]");
  expect(Array.from(links, (link) => link.getAttribute("href"))).toEqual(addresses);
});

/*
 * Covers two ways of treating HTML: reducing it to plain text, and cleaning it while its permitted
 * markup stays. The cleaning cases compare whole serialized strings, so attribute order and
 * escaping count as well.
 */
import { shortest } from "korvessa-platform/testing/measuring";
import { expect, test } from "vitest";
import stripHtml, {
  sanitizeHtmlFromText,
  stripHtmlParagraphs,
  stripHtmlSimple,
} from "korvessa-utilities/common/strip-html";
import { stripMjml } from "korvessa-utilities/common/strip-mjml";

// The second column is for stripHtml, which turns paragraph ends and breaks into new lines and
// collapses white space; the third is for stripHtmlSimple, which keeps white space as it stands.
test.each([
  ["<p>Fish &amp; <b>chips</b></p><p>today</p>", "Fish & chips\ntoday", "Fish & chipstoday"],
  ["1 < 2 and a > b", "1 < 2 and a > b", "1 < 2 and a > b"],
  ['<a title="a > b">x</a><!-- <b>no</b> --><br>y', "x\ny", "xy"],
  ["a<script>alert('<b>')</script>b<style>p{}</style>", "ab", "ab"],
  ["  two \n  words&nbsp; ", "two words", "  two \n  words\u00a0 "],
  ["x<img src=x onerror='alert(1)'", "x", "x"],
])("%j has the text %j", (html, text, simple) => {
  expect([stripHtml(html), stripHtmlSimple(html)]).toEqual([text, simple]);
});

// Joining the two results also catches a null or undefined, which would appear as a word in the
// sum.
test("missing HTML has no text", () => expect(stripHtml(undefined) + stripHtmlSimple(null)).toBe(""));

test("an e-mail's text is that of its body", () => {
  const mail =
    "<mjml><mj-head><mj-title>T</mj-title></mj-head><mj-body><mj-text>Hello {{ name }}</mj-text></mj-body></mjml>";
  expect(stripMjml(mail)).toBe("Hello {{ name }}");
  expect(stripMjml("<mj-text>Hello</mj-text><mj-button>Open</mj-button>")).toBe("Hello\nOpen");
});

test.each(["<", "<a ", "<a '", '<a "', "<!--", "<script>", "&", "</", "<b>", "<a b='>"])(
  "reads 100,000 characters of %j soon",
  (piece) => {
    // The count may be a fraction, which repeat rounds down: seven characters give 14,285 pieces.
    const html = piece.repeat(100_000 / piece.length);
    expect(shortest(() => void stripHtml(html), 250)).toBeLessThan(250);
  },
);

// Without keepsLayout, classes and styles pass only if known. In the row with `COLOR: Red`, names
// are lowered before the lookup but values keep their case; `var(--ground)` is no accepted colour,
// and 5000px has more than the three digits a length may have.
test.each([
  ['<img src=x onerror="alert(1)">', '<img src="x">'],
  ['<a href="java\tscript:alert(1)">a</a>', "<a>a</a>"],
  ["<svg><script>alert(1)</script></svg><iframe src='//e'></iframe>", "<svg></svg>"],
  ["<form action='//e'><input name=password></form><style>*{}</style>x", "x"],
  [
    '<p class="paragraph-node" data-subtype="normal" style="text-align:left"><a href="https://a.b" target="_blank">a</a></p>',
    '<p class="paragraph-node" data-subtype="normal" style="text-align:left"><a href="https://a.b" target="_blank">a</a></p>',
  ],
  [
    '<a href="//e" class="ant-modal-wrap" style="position:fixed;inset:0;z-index:9">a</a>',
    '<a href="//e">a</a>',
  ],
  [
    '<p style="COLOR: Red; background:url(//e);color:var(--ground);font-size:5000px;constructor:1">a</p>',
    '<p style="color:Red">a</p>',
  ],
  ["<dialog open popover>a</dialog><label for=save>b</label>", "ab"],
  ['<a href="//e" target="_blank" rel="opener">a</a>', '<a href="//e" target="_blank">a</a>'],
  [
    '<a href="//e" target="menu">a</a><svg><a target="_top">b</a></svg>',
    '<a href="//e">a</a><svg><a>b</a></svg>',
  ],
  ["<video src='//e' autoplay></video>", '<video src="//e"></video>'],
])("makes %j harmless", (html, clean) => expect(sanitizeHtmlFromText(html)).toBe(clean));

test("the organisers' own pages keep their layout", () => {
  const html = '<div class="grid" style="display: grid; margin: 0 -20px">a</div>';
  expect(sanitizeHtmlFromText(html, { keepsLayout: true })).toBe(html);
});

test("links and texts can be replaced", () => {
  const html = '<p><a href="https://a.b/?x=1&amp;y=2">here</a> and there &lt;img src=x&gt;</p>';
  const seen: unknown[] = [];
  // Each callback records what it is given; the text one then answers false, which leaves its node
  // alone.
  const replaced = sanitizeHtmlFromText(html, {
    transformLinks: (address, text) => (seen.push([address, text]), "<b>link</b>"),
    transformText: (text) => (seen.push(text), false),
  });
  // Links are visited before texts, and "here" is not seen again because texts inside links are
  // left out. Both callbacks get decoded values, so what they reuse in their HTML must be escaped.
  expect(seen).toEqual([["https://a.b/?x=1&y=2", "here"], " and there <img src=x>"]);
  expect(replaced).toBe("<p><b>link</b> and there &lt;img src=x&gt;</p>");
});

test("shortens HTML to paragraphs and characters, and says nothing when it fits", () => {
  const html = "<p>one <b>two</b> three</p><p>four</p><p>five</p>";
  // Three paragraphs with 21 characters of text fit both limits, so the answer is empty rather
  // than the unchanged HTML.
  expect(stripHtmlParagraphs(html, { paragraphCountLimit: 3, textLimit: 100 })).toBe("");
  expect(stripHtmlParagraphs(html, { paragraphCountLimit: 2 })).toBe(
    "<p>one <b>two</b> three</p><p>four</p>",
  );
  // "one " uses four of the six characters, leaving two for "two", which becomes "tw...".
  // Everything after it is removed at each level up to the root, so " three" and the later
  // paragraphs go too.
  expect(stripHtmlParagraphs(html, { textLimit: 6 })).toBe("<p>one <b>tw...</b></p>");
});

/*
 * Pins the exact strings that come back for small pieces of markup and CSS, so a change in spacing
 * or escaping fails here too.
 */
import { namespaceCss, namespaceHtml, replaceAnchorForPopUp } from "korvessa-utilities/ui/namespace-html-css";
import { expect, test } from "vitest";

test("classes and ids of the markup get the namespace", () => {
  const html = '<script>run()</script><p class="a  b" id="x">t</p>';
  expect(namespaceHtml("n", html)).toBe(
    '<div id="n"><script>run()</script><p class="a__n b__n" id="x__n">t</p></div>',
  );
  expect(namespaceHtml("n", html, true)).toBe(`<div id="n">${html}</div>`);
  // No element here has the id `y`, so `#y` stays: only ids found in the same markup are renamed.
  expect(
    namespaceHtml("n", '<label for="x">a</label><input id="x"><a href="#x">b</a><a href="#y">c</a>'),
  ).toBe(
    '<div id="n"><label for="x__n">a</label><input id="x__n"><a href="#x__n">b</a><a href="#y">c</a></div>',
  );
});

test.each([
  [".card h1#t { color: red }", "#n .card__n h1#t__n { color: red }"],
  [".a>.b,.c:hover::after{top:0}", "#n .a__n>.b__n,#n .c__n:hover::after{top:0}"],
  ['a[href$=".pdf"].x{top:0}', '#n a[href$=".pdf"].x__n{top:0}'],
  ["/* c */ @media print { .a { top: 0 } } @import 'x'; .b{top:0}", "#n .b__n{top:0}"],
  [".a{content:'</style><script>'}", "#n .a__n{content:'\\3c /style><script>'}"],
  ["", undefined],
  [".a {", undefined],
])("%j becomes %j", (css, scoped) => expect(namespaceCss("n", css)?.trim()).toBe(scoped));

// The parser turns `&quot;` into a quote, JSON puts a backslash before it, and writing the
// attribute makes it `\&quot;`.
test("links open in the in-app browser, whatever their address holds", () => {
  const html = replaceAnchorForPopUp(`<a href="/a'&quot;)//">a</a><a src="/b">b</a><a>c</a>`);
  expect(html).toBe(
    `<a href="/a'&quot;)//" onclick="return PopUpBrowser(&quot;/a'\\&quot;)//&quot;)">a</a>` +
      `<a src="/b" onclick="return PopUpBrowser(&quot;/b&quot;)">b</a><a>c</a>`,
  );
});

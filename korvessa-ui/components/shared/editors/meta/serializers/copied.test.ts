/*
 * Checks what becomes of HTML copied from word processors, spreadsheets or code editors, from the
 * clipboard's markup to the markup that is stored. Each case goes through tidyCopied, then the
 * FOREIGN rules, and is written again by the same serializer, so a failure can lie in any of these
 * steps.
 */
import { FOREIGN } from "korvessa-ui/components/shared/editors/meta/serializers/foreign";
import html from "korvessa-ui/components/shared/editors/meta/serializers/html/html";
import { expect, test } from "vitest";
import { tidyCopied } from "./copied";

/** What becomes of copied HTML, without the classes that every block has. */
const paste = (copied: string): string =>
  html
    .serialize(html.deserialize(copied, { further: FOREIGN, withTokens: false, prepare: tidyCopied }))
    .replaceAll(/ class="[^"]*"| data-subtype="\w+"/g, "");

/**
 * The level in the style gives the depth. The marker in the "Ignore" span decides the list and is
 * then removed: "1." makes an ordered one, "·" and "o" have no sign behind a letter or digit and
 * make bullets.
 */
const wordItem = (level: number, marker: string, text: string): string =>
  `<p class=MsoListParagraphCxSpMiddle style='margin-left:72.0pt;mso-list:l0 level${level} lfo1'><!--[if !supportLists]--><span
style='font-family:Symbol'><span style='mso-list:Ignore'>${marker}<span style='font:7.0pt "Times New Roman"'>&nbsp;&nbsp; </span></span></span><!--[endif]-->${text}<o:p></o:p></p>`;

/**
 * Every item comes in its own list and wrapper. The depth is read from data-aria-level, and the
 * wrapper goes once its item has moved.
 */
const onlineItem = (level: number, list: string, text: string): string =>
  `<div class="ListContainerWrapper SCXW1"><${list} role="list"><li data-aria-level="${level}"><p><span>${text}</span><span class="EOP SCXW1">&nbsp;</span></p></li></${list}></div>`;

// A deeper list stands beside the items, not inside one. In the table, "c" spans two rows, so the
// last row gets an empty cell before "f".
test.each([
  [
    "paragraphs with bullets and numbers before them are lists within lists",
    `<p class=MsoNormal>Before<o:p></o:p></p>
${wordItem(1, "·", "one")}
${wordItem(2, "o", "<b>two</b>")}
${wordItem(2, "o", "three")}
${wordItem(1, "·", "four")}
${wordItem(1, "1.", "five")}
<p class=MsoNormal><o:p>&nbsp;</o:p></p>`,
    "<p>Before</p><ul><li>one</li><ul><li><b>two</b></li><li>three</li></ul><li>four</li></ul><ol><li>five</li></ol><p></p>",
  ],
  [
    "items of which each has a list of its own come together",
    onlineItem(1, "ol", "one") + onlineItem(2, "ul", "two") + onlineItem(1, "ol", "three"),
    "<ol><li>one</li><ul><li>two</li></ul><li>three</li></ol>",
  ],
  [
    "cells that were joined leave the columns in their places",
    `<table><tr><td colspan=2>a</td><td>b</td></tr><tr><td rowspan=2>c</td><td>d</td><td>e</td></tr><tr><td>f</td><td>g</td></tr></table>`,
    "<table><tr><td>a</td><td></td><td>b</td></tr><tr><td>c</td><td>d</td><td>e</td></tr><tr><td></td><td>f</td><td>g</td></tr></table>",
  ],
  [
    "the lines of code, and what is before them, stay as they are",
    `<pre><code><span>if</span> (a)
    b();

<span>c</span>
</code></pre><div style="color: #ccc; white-space: pre;"><div><span>d:</span></div><br><br><div><span>  e</span></div></div><p>f
g</p><br class="Apple-interchange-newline">`,
    "<p>if (a)<br/>\u00a0\u00a0\u00a0\u00a0b();<br/><br/>c</p><p>d:</p><p></p><p></p><p>\u00a0\u00a0e</p><p>f g</p>",
  ],
])("of what was copied from other programs, %s", (_, copied, expected) => {
  // An exact comparison: apart from class and data-subtype, any attribute left over fails the
  // case.
  expect(paste(copied)).toBe(expected);
});

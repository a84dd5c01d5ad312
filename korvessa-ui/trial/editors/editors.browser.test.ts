/*
 * Drives a real browser through the editors that the trial page draws, one editor to a page
 * address, and checks the markup that each of them reports. A test opens an editor with a stored
 * value, sends keys, clicks or a paste, and then polls the value printed below the editor until it
 * equals the expected markup. The served site and the browser are started once and shared, while
 * the page and its list of problems are made anew for each test. The helpers work on that shared
 * page, so they can only be called while a test runs.
 */
import { buildSystemTemplates } from "korvessa-communication/server/setup/system-templates";
import { openBrowser } from "korvessa-platform/web/testing";
import { servePage } from "korvessa-ui/trial/serve-page";
import { CONTENT_LAYOUT_NAMES } from "korvessa-utilities/constants/communication/content-layout-names";
import type { Browser, Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from "vitest";

let site: Awaited<ReturnType<typeof servePage>>;
let browser: Browser;
let page: Page;
/**
 * Holds the messages of uncaught errors and of dialogs. An `alert` that pasted markup managed to
 * run would leave its text here, and a test that expects an empty list would fail.
 */
let problems: string[];

beforeAll(async () => {
  site = await servePage("korvessa-ui/trial/editors/page.tsx");
  browser = await openBrowser();
});

beforeEach(async () => {
  problems = [];
  // The permissions are for `paste`, which writes to the clipboard from within the page.
  page = await browser.newPage({ permissions: ["clipboard-read", "clipboard-write"] });
  page.on("pageerror", ({ message }) => problems.push(message));
  page.on("dialog", (dialog) => problems.push(dialog.message()));
});

afterEach(() => page.close());

afterAll(async () => {
  // Both are optional here because a failed start leaves them undefined, and a second error from
  // the cleanup would only hide the first.
  await browser?.close();
  site?.close();
});

/** Opens an editor with a stored value, and puts the caret at its end. */
async function open(editor: string, value = ""): Promise<void> {
  // Without the encoding, an `&` or `#` in the markup would cut the value short. An omitted value
  // arrives as an empty string, not as a missing parameter.
  await page.goto(`${site.address}/?editor=${editor}&value=${encodeURIComponent(value)}`);
  await page.click("#editor");
  // Keys go to whatever has the focus, so the first one has to wait until the editor has it.
  await page.waitForSelector("#editor:focus");
  await page.keyboard.press("Control+End");
}

/** Presses keys by their names, and types what is none. */
async function press(...keys: readonly string[]): Promise<void> {
  for (const key of keys) {
    // The pattern respects case and looks at the beginning: "End" is pressed, "end" is typed, and
    // "Shift+Control+ArrowLeft" is pressed as one chord. A text that begins like a key name, such
    // as "Enter your name", would be taken for a key. Escape is not among the names and has to be
    // pressed directly.
    if (/^(?:(?:Arrow|Back|Delete|Home|End|Enter|Tab)\w*|(?:Control|Shift|Alt)\+.+)$/.test(key))
      await page.keyboard.press(key);
    else await page.keyboard.type(key);
  }
}

/** What the editor has reported, without the classes that every block has. */
const stored = async (): Promise<string> =>
  ((await page.textContent("#value")) ?? "").replaceAll(
    / class="[\w-]+-node(?: [\w-]+-node)*"| data(?:-paragraph)?-subtype="\w+"/g,
    "",
  );

/**
 * Reports arrive some time after the key, so the value is read again until it fits or the time is
 * up. The promise has to be awaited, or the test ends before the comparison. `stored` has already
 * dropped classes that end in `-node` and the subtype attributes; other classes, such as
 * `editor-link`, stay and have to be in the expected text.
 */
const reports = (value: string) => expect.poll(stored).toBe(value);

/**
 * Puts both forms of the content on the clipboard and then presses the real shortcut, so that the
 * editor's own handling of a paste runs. The two strings are passed as an argument because the
 * function is executed in the page, where variables of the test do not exist.
 */
async function paste(html: string, text: string): Promise<void> {
  await page.evaluate(
    ([markup = "", plain = ""]) =>
      navigator.clipboard.write([
        new ClipboardItem({
          "text/html": new Blob([markup], { type: "text/html" }),
          "text/plain": new Blob([plain], { type: "text/plain" }),
        }),
      ]),
    [html, text],
  );
  await page.keyboard.press("Control+v");
}

/**
 * Enter on an empty item goes up one level. After "two" the second Enter leaves the nested list,
 * so "three" stands in the outer one; after "three" the second Enter leaves that too, and "end"
 * becomes a paragraph.
 */
const LISTS = "Enter,Alt+Shift+KeyU,one,Enter,Tab,two,Enter,Enter,three,Enter,Enter,end";

// Each row has a title, the keys and the expected markup. The keys are split at commas, so no row
// can type a comma, while blanks around a word count: "I " and " here" keep theirs. In the row on
// alignment, the text is centred, then set to the right, and one step back must give centred
// again, not the state before both.
test.each([
  [
    "a heading, marks, and a nested list that ends",
    `Alt+Shift+Digit1,Me,Enter,I ,Control+b,am,Control+b, here,${LISTS}`,
    "<h1>Me</h1><p>I <b>am</b> here</p><ul><li>one</li><ul><li>two</li></ul><li>three</li></ul><p>end</p>",
  ],
  [
    "one kind of list, the other one, and none",
    "a,Enter,b,Control+a,Alt+Shift+KeyU,Alt+Shift+KeyO,Control+End,Enter,c,Alt+Shift+KeyO",
    "<ol><li>a</li><li>b</li></ol><p>c</p>",
  ],
  [
    "a mark that one character has goes from all",
    "ab,Shift+ArrowLeft,Control+b,Control+a,Control+b",
    "<p>ab</p>",
  ],
  ["a quotation that ends", "Alt+Shift+KeyQ,a,Enter,Enter,b", "<blockquote><p>a</p></blockquote><p>b</p>"],
  [
    "alignment, and a step back",
    "a,Alt+Shift+KeyC,Alt+Shift+KeyR,Control+z",
    '<p style="text-align:center">a</p>',
  ],
  [
    "Backspace before a list's first letter, in a nested list and in the outermost",
    "Alt+Shift+KeyU,one,Enter,Tab,two,Home,Backspace,ArrowUp,Home,Backspace",
    "<p>one</p><ul><li>two</li></ul>",
  ],
  ["lines of one paragraph", "a,Shift+Enter,b,Enter,c", "<p>a<br/>b</p><p>c</p>"],
  ["blanks before a text", "a,Home,Tab,Tab,Shift+Tab", "<p>  a</p>"],
])("somebody writes with the keyboard alone: %s", async (_, keys, value) => {
  await open("text");
  await press(...keys.split(","));
  await reports(value);
  expect(problems).toEqual([]);
});

test("what the toolbar shows of a selection's beginning can be chosen for all of it, and writing goes on", async () => {
  await open("text");
  await press("Alt+Shift+Digit2", "a", "Enter", "b", "Control+a");
  // The selection begins in a heading of level 2, so the picker already shows the value that is
  // chosen next. Choosing it must still turn the second line into a heading.
  await page.click(".paragraph-picker");
  await page.click(".ant-select-item-option:has-text('Heading 2')");
  await reports("<h2>a</h2><h2>b</h2>");
  await page.waitForSelector("#editor:focus");
  // ArrowRight collapses the selection to its end, so "c" lands behind "b". Had the selection been
  // lost, the letter would stand elsewhere.
  await press("ArrowRight", "c");
  await reports("<h2>a</h2><h2>bc</h2>");
});

test("a link gets its address in a panel, and goes when nobody enters one", async () => {
  await open("text");
  // Four steps to the left pass " now" and leave the caret behind "here", which the next chord
  // selects as a word.
  await press("See here now", ...Array<string>(4).fill("ArrowLeft"), "Shift+Control+ArrowLeft", "Control+k");
  await page.waitForSelector("[aria-label=Address]:focus");
  await press("fair.org", "Enter");
  await page.waitForSelector("#editor:focus");
  // The caret has to come back behind the link and outside of it: the "!" is expected after the
  // closing tag.
  await press("!");
  const text = '<p>See <a class="editor-link" href="https://fair.org" target="_blank">here</a>! now</p>';
  await reports(text);
  await press("End", "Control+k");
  await page.waitForSelector("[aria-label=Address]:focus");
  // An address of this scheme is expected to leave no link behind, so the text has to equal what
  // it was before.
  await press("javascript:alert(1)", "Enter");
  await page.click("#title");
  await reports(text);
});

test("all selected lines get the address that is entered, and none stays a link without one", async () => {
  await open("text", '<p class="paragraph-node">one</p><p class="paragraph-node">two</p>');
  await press("Control+a", "Control+k");
  await page.waitForSelector("[aria-label=Address]:focus");
  // Clicking elsewhere leaves the panel without an address, and both lines must be as they were.
  await page.click("#title");
  await reports("<p>one</p><p>two</p>");
  await page.click("#editor");
  await press("Control+a", "Control+k");
  await page.waitForSelector("[aria-label=Address]:focus");
  await press("fair.org", "Enter");
  // A link cannot span paragraphs here, so one address for two selected lines is expected as a
  // link of its own in each.
  const link = (text: string) =>
    `<p><a class="editor-link" href="https://fair.org" target="_blank">${text}</a></p>`;
  await reports(link("one") + link("two"));
});

test("the toolbar over a selected text changes it", async () => {
  await open("popover", "Hello you");
  // Selects "you", the word before the caret; the toolbar clicked next is the one that floats over
  // a selection.
  await press("Shift+Control+ArrowLeft");
  await page.click(".editor-toolbar-popover .bold-button");
  await reports("<p>Hello <b>you</b></p>");
  expect(problems).toEqual([]);
});

test("who draws a line below a list writes on below the line", async () => {
  await open("text");
  // ArrowUp takes the caret into the first item, yet the line is expected after the whole list and
  // not between its items.
  await press("Alt+Shift+KeyU", "one", "Enter", "two", "ArrowUp");
  await page.click(".thematic-change-button");
  // In lower case this is text and not the End key.
  await press("end");
  await reports("<ul><li>one</li><li>two</li></ul><hr/><p>end</p>");
});

test("what is typed while the form hands values back is not lost, and another value takes the text's place", async () => {
  await open("text", "Hello");
  // From the end of "Hello" two steps lead behind "Hel". The page hands every reported value back
  // to the editor, so while 30 letters are typed in quick succession, values older than the text
  // on the screen can come in; none of them may overwrite it.
  await press("ArrowLeft", "ArrowLeft", "XYZ".repeat(10));
  await reports(`<p>Hel${"XYZ".repeat(10)}lo</p>`);
  // This button sets the value from outside, without a report by the editor, so the editor itself
  // is read.
  await page.click("#replace");
  await expect.poll(() => page.textContent("#editor")).toBe("Another text");
});

test("who has put the caret into a text goes on there when another text takes its place", async () => {
  await open("text", "Hello");
  await press("ArrowLeft");
  // A click made by script does not move the focus as a mouse click would, so the editor still has
  // it while its text is replaced.
  await page.evaluate(() => document.querySelector<HTMLElement>("#replace")?.click());
  await expect.poll(() => page.textContent("#editor")).toBe("Another text");
  // The caret stood behind four letters, "Hell". It is expected at the same distance in the new
  // text, so Enter cuts "Another text" into "Anot" and "her text".
  await press("Enter", "new");
  await reports("<p>Anot</p><p>newher text</p>");
});

test("what is typed stands where the caret was put last, though the page has been drawn again since", async () => {
  await open("text", "<p>Hello</p><p>you</p>");
  await press("!");
  await reports("<p>Hello</p><p>you!</p>");
  await page.evaluate(() => {
    // The walker's first text node is "Hello", and offset 3 lies behind "Hel".
    const text = document
      .createTreeWalker(document.querySelector("#editor")!, NodeFilter.SHOW_TEXT)
      .nextNode();
    getSelection()?.collapse(text, 3);
    // The click follows in the same task, before the browser sends its `selectionchange` event. An
    // editor that put back the caret it last heard of would type the "-" behind "you!".
    document.querySelector<HTMLElement>("#redraw")?.click();
  });
  await press("-");
  await reports("<p>Hel-lo</p><p>you!</p>");
});

test("what is typed takes the alignment of the text around it, and other paragraphs stay as they are", async () => {
  await open("aligned", "<p>one</p><p>two</p>");
  // Only the paragraph that is typed in gets the right alignment of this editor; "one" must come
  // back without a style.
  await press("!");
  await reports('<p>one</p><p style="text-align:right">two!</p>');
});

test("what stands below an editor that shrinks can be pressed", async () => {
  await open("popover", "Hello");
  const height = () => page.locator("#editor").evaluate((element) => element.clientHeight);
  // Measured while the editor has the focus, for comparison with its height after the focus has
  // gone.
  const tall = await height();
  // The press takes the focus from the editor, which then shrinks and lets the button move up. The
  // new text proves that the click reached the button all the same.
  await page.click("#replace");
  await expect.poll(() => page.textContent("#editor")).toBe("Another text");
  await expect.poll(height).toBeLessThan(tall);
});

test("who only looks at a text changes nothing", async () => {
  // Foreign markup on purpose: the editor shows `strong` as `b`, so a report would differ from
  // what was stored.
  await open("text", "<p>From <strong>elsewhere</strong></p>\n<div>with lines</div>");
  expect(await page.textContent("#editor b")).toBe("elsewhere");
  await page.click("#title");
  // The page counts the reports of the editor here. Taking and losing the focus must not cause a
  // single one.
  expect(await page.getAttribute("#value", "data-changes")).toBe("0");
});

test("nothing that is pasted or typed can run, and what can be kept is kept", async () => {
  await open("text");
  // Puts the caret between the letters, so the paste has to split the paragraph: "a" stays before
  // the pasted blocks and "d" behind them.
  await press("ad", "ArrowLeft");
  // Every script has its own number, so an entry in `problems` tells which way it got through:
  // "3", for instance, is the picture's error handler.
  await paste(
    `<h2>Big</h2><p><span style="font-weight:700">bold</span> <a href="javascript:alert(1)" onclick="alert(2)">bad</a></p>
     <ul><li><p>one</p></li></ul><img src="https://a.invalid/x" onerror="alert(3)"><script>alert(4)</script>`,
    "plain",
  );
  // The bold style becomes a `b`, the link shrinks to its text, the picture keeps its source but
  // loses its handler, and the script is gone.
  await reports(
    '<p>a</p><h2>Big</h2><p><b>bold</b> bad</p><ul><li>one</li></ul><img src="https://a.invalid/x"/><p>d</p>',
  );
  // Typed markup has to stay text, which the printed value shows in escaped form.
  await press("Control+End", "Enter", "<img src=x onerror=alert(5)>");
  await expect.poll(stored).toContain("<p>&lt;img src=x onerror=alert(5)&gt;</p>");
  expect(problems).toEqual([]);
});

test("the marks of a spreadsheet's cells are kept, and plain text that comes with empty markup", async () => {
  await open("text");
  await paste('<table><tr><td style="font-weight:bold">Berth</td><td>7</td></tr></table>', "Berth\t7");
  await reports("<table><tr><td><b>Berth</b></td><td>7</td></tr></table>");
  await press("Control+End");
  // The clipboard offers markup here, but it is empty, so the plain text has to be used in its
  // place.
  await paste("", "plain");
  await reports("<table><tr><td><b>Berth</b></td><td>7</td></tr></table><p>plain</p>");
});

test("a template keeps all that nobody touches, while tokens are typed and chosen", async () => {
  const layouts = [{ _id: "layout", name: CONTENT_LAYOUT_NAMES.STANDARD_CAMPAIGN }];
  const [template] = buildSystemTemplates("community", layouts);
  // The line break and the blanks before the template are part of the check: space between the
  // blocks has to survive as well.
  const text = `\n  ${template?.longFormContent.content ?? ""}`;
  await open("mail", `<mj-text><p class="paragraph-node">Hello</p></mj-text>${text}`);
  // Control+Home goes to the beginning of the mail and End to the end of its first line, behind
  // "Hello".
  await press("Control+Home", "End", " {{ community_name }}!");
  await page.click(".token-picker");
  await page.waitForSelector(".token-picker input:focus");
  await press("meeting_name");
  // Enter takes the active option, so the filter must have made the wanted one active first.
  await page.waitForSelector(".ant-select-item-option-active:has-text('meeting_name')");
  await press("Enter");
  // Read without `stored`, because here the classes and subtypes belong to what is compared.
  await expect
    .poll(() => page.textContent("#value"))
    .toBe(
      `<mj-text><p class="paragraph-node normal-paragraph-node" data-subtype="normal">Hello {{ community_name }}!{{ meeting_name }}</p></mj-text>${text}`,
    );
});

test("the cells of a table take plain text, and its rows and columns change around them", async () => {
  await open("table");
  // Tab leads from "a" to a cell in the next row, and Shift+Tab back, so the new column is
  // inserted beside "a".
  await press("a", "Tab", "b", "Shift+Tab");
  await page.click(".insert-column-button");
  // The caret is in the new cell. Only the plain text may arrive: two lines give two paragraphs,
  // and nothing is bold.
  await paste("<b>one</b>", "one\ntwo");
  await reports(
    "<table><tr><td>a</td><td><p>one</p><p>two</p></td></tr><tr><td><p>b</p></td><td><p></p></td></tr></table>",
  );
  // Moves on to the row of "b", which is then removed.
  await press("Tab");
  await page.click(".remove-row-button");
  // Selecting all and deleting empties both cells that are left but keeps the cells themselves;
  // the "x" goes into the first one.
  await press("Control+a", "Backspace", "x");
  await reports("<table><tr><td>x</td><td><p></p></td></tr></table>");
});

test.each(["text", "table"])(
  "Tab works in the %s that somebody writes in, which says how to leave it",
  async (editor) => {
    await open(editor);
    const text = page.locator("#editor");
    const hint = page.getByText("Escape, then Tab leaves this text");
    await hint.waitFor();
    // The hint has to be tied to the editor by its id, so that a screen reader reads it out too.
    expect(await text.getAttribute("aria-describedby")).toBe(await hint.getAttribute("id"));
    await press("a", "Tab");
    await text.and(page.locator(":focus")).waitFor();
    // Taken after the first Tab, so that whatever this key wrote is part of the comparison at the
    // end.
    const written = await stored();
    for (const keys of [["Tab"], ["Shift+Tab"]]) {
      await text.focus();
      // Pressed directly, since `press` would type the word.
      await page.keyboard.press("Escape");
      await press(...keys);
      // The hint disappears when the editor loses the focus, which shows that Tab led out of it.
      await hint.waitFor({ state: "hidden" });
    }
    expect(await stored()).toBe(written);
  },
);

test("a table and the text behind it stay apart, and a cell with bare text can be a list", async () => {
  const cell =
    '<table class="table-node"><tr class="table-row-node"><td class="table-cell-node">a</td></tr></table>';
  await open("text", `${cell}<p class="paragraph-node">b</p>`);
  // Backspace at the beginning of the paragraph must neither pull "b" into the table nor delete
  // the table. The "-" shows that the caret has stayed before "b".
  await press("Home", "Backspace", "-");
  await reports("<table><tr><td>a</td></tr></table><p>-b</p>");
  await open("table", cell);
  // The cell holds "a" without a paragraph around it, and the shortcut has to make a list item of
  // it nonetheless.
  await press("Alt+Shift+KeyU", "Enter", "b");
  await reports("<table><tr><td><ul><li>a</li><li>b</li></ul></td></tr></table>");
});

const PICTURE = "https://files.example/boat.png";

/** Stands for the server that keeps files: an upload takes until `arrive` is called. */
async function receiveUploads(): Promise<() => void> {
  let arrive = (): void => {};
  // The promise runs its function at once, so `arrive` is already the real `resolve` when it is
  // returned.
  const arrived = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  const upload = { url: PICTURE, filename: "boat.png", mimetype: "image/png", size: 4 };
  // Has to be in place before a picture is chosen. All uploads wait for the same promise: after
  // one call of `arrive`, later ones are answered without delay.
  await page.route("**/uploads?*", async (route) => {
    await arrived;
    await route.fulfill({ json: upload });
  });
  // The content type decides how the browser reads the answer, not the ending of the address, so a
  // drawing of 90 by 60 can stand in for the photo.
  await page.route(PICTURE, (route) =>
    route.fulfill({
      contentType: "image/svg+xml",
      body: '<svg xmlns="http://www.w3.org/2000/svg" width="90" height="60"/>',
    }),
  );
  return arrive;
}

/** A grey point. */
const POINT = Buffer.from(
  "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR42mOoBwAAgQCAfhwpxwAAAABJRU5ErkJggg==",
  "base64",
);

async function choosePicture(button: string): Promise<void> {
  // Waiting has to begin before the click, or the event could pass unseen.
  const [chooser] = await Promise.all([page.waitForEvent("filechooser"), page.click(button)]);
  await chooser.setFiles({ name: "boat.png", mimeType: "image/png", buffer: POINT });
}

test("somebody goes on writing while a picture is on its way, lets it float, and takes that back", async () => {
  const arrive = await receiveUploads();
  await open("text");
  // ArrowUp returns to the first line, so the picture is expected between "one" and "two".
  await press("one", "Enter", "two", "ArrowUp");
  await choosePicture(".image-picker button");
  await press("Control+End", " more");
  // Only now is the upload answered, after more text has been written below the picture's place.
  arrive();
  await page.click("#editor img");
  await page.click(".left-flow-button");
  const image = `<img src="${PICTURE}" alt="boat.png"/>`;
  const floating = `<div data-flow="left"><div class="pivot" style="float:left">${image}</div></div>`;
  await reports(`<p>one</p>${floating}<p>two more</p>`);
  // Takes back the floating alone: the picture and the words typed meanwhile stay.
  await press("Control+z");
  await reports(`<p>one</p>${image}<p>two more</p>`);
  await page.click("#editor img");
  await page.click(".right-flow-button");
  // The word "left" occurs twice in this markup, in the attribute and in the style, and both have
  // to change.
  await reports(`<p>one</p>${floating.replaceAll("left", "right")}<p>two more</p>`);
  await page.click(".reset-flow-button");
  await reports(`<p>one</p>${image}<p>two more</p>`);
});

test("a picture that is dragged stands behind the text on which it is dropped, or before its first letter", async () => {
  // Lets uploads through from the start; this test needs only the answer for the picture's
  // address.
  (await receiveUploads())();
  const image = `<img src="${PICTURE}"/>`;
  await open("text", `<p class="paragraph-node">one</p>${image}<p class="paragraph-node">two</p>`);
  // `x` counts from the left edge of the paragraph: 200 is expected to put the picture behind
  // "two", and 1 to put it before "one".
  const drop = (text: string, x: number) =>
    page
      .locator("#editor img")
      .dragTo(page.locator("#editor p", { hasText: text }), { targetPosition: { x, y: 8 } });
  await drop("two", 200);
  await reports(`<p>one</p><p>two</p>${image}`);
  await drop("one", 1);
  await reports(`${image}<p>one</p><p>two</p>`);
});

test("Enter on a picture within a text cuts the text in two behind it", async () => {
  (await receiveUploads())();
  const image = `<img src="${PICTURE}"/>`;
  await open("text", `<p class="paragraph-node">one${image}two</p>`);
  await page.click("#editor img");
  // Enter is meant for the selected picture, so the selection has to be visible first.
  await page.waitForSelector(".editor-image.m-selected");
  await press("Enter", "x");
  await reports(`<p>one${image}</p><p>xtwo</p>`);
});

test("pictures of a message stand in a strip below it, behind its text", async () => {
  (await receiveUploads())();
  await open("message");
  await press("Hello");
  await choosePicture(".attachments-toolbar button");
  // The first picture must have arrived before the second is chosen, which settles their order.
  await page.waitForSelector(".attachment img");
  await choosePicture(".attachments-toolbar button");
  // The pictures follow the text in the value but are hidden there. Delete at the end of the text
  // must not remove one unseen.
  await press(" you", "Delete");
  const image = (id: number) =>
    `<img src="${PICTURE}" alt="boat.png" id="attachment-${id}" style="display:none"/>`;
  await reports(`<p>Hello you</p>${image(0)}${image(1)}`);
  // One of two is removed, and the one that is left is expected under the number 0.
  await page.click(".attachment_remove >> nth=0");
  await reports(`<p>Hello you</p>${image(0)}`);
});

test("plain text takes a picture too, and stays plain", async () => {
  (await receiveUploads())();
  // The page has no rich editor of this name and therefore draws the plain one.
  await open("plain");
  await press("See fair.org", "Enter", "<b>");
  await choosePicture(".text-editor_picture button");
  await page.waitForSelector(".attachment img");
  await press("!");
  // The picture's id is cut out before the comparison, so its value does not matter.
  await expect
    .poll(async () => (await stored()).replace(/ id="\w+"/, ""))
    .toBe(
      `<p>See <a href="https://fair.org" target="_blank">fair.org</a></p><p>&lt;b&gt;!</p><p><img src="${PICTURE}"/></p>`,
    );
});

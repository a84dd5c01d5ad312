/*
 * Checks where links lead, both those drawn by `AppLink` and those in stored text shown by
 * `RenderHtml`, and what `RenderHtml` removes or embeds. The tests share one page and one browser
 * history, which is put back to "/start" before each of them. Most draw some links and then call
 * `click`, which tells whether the application took the click over and at which address it stands
 * afterwards.
 */
import store from "imports/ui/store";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import {
  isInternal,
  openExternalLink,
  openLinkOnClick,
} from "korvessa-ui/components/shared/app-link-helpers";
import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { browserHistory } from "korvessa-ui/router/history";
import { openPage } from "korvessa-ui/testing";
import { afterAll, beforeEach, expect, test, vi } from "vitest";

const { page, draw, close } = openPage(store);
// Without this an address left by one test would be taken for the result of the next.
beforeEach(() => browserHistory.push("/start"));
afterAll(close);

const address = (): string => location.pathname + location.search + location.hash;

/** What a click does: the address within the application, or nothing when the browser has to follow the link. */
function click(selector: string, options: MouseEventInit = {}): string | undefined {
  const event = new MouseEvent("click", { bubbles: true, cancelable: true, ...options });
  // The emulated browser cannot follow links.
  const stop = (last: Event): void => last.preventDefault();
  // Stays false when the click meets no handler that prevents its default.
  let wasHandled = false;
  const look = (last: Event): void => void (wasHandled = last.defaultPrevented);
  // The window comes last in the bubbling, after the page's own handlers, and runs its listeners
  // in the order they were added. `look` therefore has to be added before `stop`, or each click
  // would seem handled.
  window.addEventListener("click", look, { once: true });
  window.addEventListener("click", stop, { once: true });
  page.querySelector(selector)?.dispatchEvent(event);
  // Handled does not mean moved: a link that only cancels the click gives the address from before.
  return wasHandled ? address() : undefined;
}

// The port does not matter, nor does an address within the query. A link that starts with two
// slashes counts as internal here, yet the next test expects its click to be left to the browser.
test.each([
  ["/people", true],
  ["//other.example/x", true],
  [`https://${location.hostname}:8443/people`, true],
  ["/login?next=https://other.example", true],
  ["https://other.example/people", false],
  ["mailto:a@b.example", false],
  ["tel:+1555", false],
  ["zoomus://join", false],
  ["", false],
  [undefined, false],
])("%s is internal: %s", (link, expected) => expect(isInternal(link)).toBe(expected));

test("a link within the site changes the page, wherever it was written down", () => {
  draw(
    <>
      <AppLink className="path" to="/people?a=1" />
      <AppLink className="whole" to={`https://${location.hostname}:8443/agenda#/?skip=20`} />
      <AppLink className="tab" to="/people" openInNewTab />
      <AppLink className="outside" to="https://other.example" />
      <AppLink className="other-host" to="//other.example/people" />
      <AppLink className="off" to="/people" enableLink={false} tooltip="Sign in first" />
      <AppLink className="cancelled" to="/people" onClick={(event) => event.preventDefault()} />
      <AppLink className="file" to="/files/a.pdf" download="a.pdf" />
    </>,
  );
  // Only the first two clicks move the page. Those with the control key, for a new tab, to another
  // host or for a download stay with the browser, so the address remains at "/agenda#/?skip=20".
  expect([
    click(".path"),
    click(".whole"),
    click(".path", { ctrlKey: true }),
    click(".tab"),
    click(".outside"),
    click(".other-host"),
    click(".file"),
  ]).toEqual(["/people?a=1", "/agenda#/?skip=20", undefined, undefined, undefined, undefined, undefined]);
  // Both clicks are prevented without a change of page, so the address is still the one that
  // `.whole` led to.
  expect([click(".off"), click(".cancelled")]).toEqual(["/agenda#/?skip=20", "/agenda#/?skip=20"]);
  // Without an `href` the link needs its role and `tabindex` written out to remain a link that the
  // keyboard can reach.
  expect(page.querySelector(".off")?.outerHTML).toBe(
    '<a role="link" tabindex="0" aria-disabled="true" class="off" title="Sign in first"></a>',
  );
});

test("a link without an address is a button, for the keyboard too", () => {
  const act = vi.fn();
  draw(<AppLink className="act" onClick={act} />);
  const link = page.querySelector<HTMLElement>(".act");
  for (const key of ["Enter", " ", "a"])
    link?.dispatchEvent(new KeyboardEvent("keydown", { key, bubbles: true }));
  // Enter and the space bar act, the letter does not: two calls for three keys.
  expect([link?.getAttribute("role"), link?.tabIndex, act.mock.calls.length]).toEqual(["button", 0, 2]);
});

test("an address that holds a script or a page leads nowhere", () => {
  // Keeps windows from opening and records which addresses got this far.
  const open = vi.spyOn(window, "open").mockReturnValue(null);
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  const run = "document.title='run'";
  // Browsers ignore a line break within the scheme, a space before it and the case of its letters,
  // so the first two are still script addresses.
  for (const unsafe of [
    `java\nscript:${run}`,
    ` JavaScript://x%0A${run}`,
    "data:text/html,x",
    "vbscript:x",
  ]) {
    draw(<AppLink className="unsafe" to={unsafe} />);
    expect(page.querySelector(".unsafe")?.hasAttribute("href")).toBe(false);
    // The click is taken over but leads nowhere: the address is the one set before the test.
    expect(click(".unsafe")).toBe("/start");
    openExternalLink(unsafe, true);
    openLinkOnClick({ dispatch: store.dispatch, to: unsafe });
  }
  openExternalLink("mailto:a@b.example", true);
  // The mail address shows that the spy does see calls, so the absence of the others means
  // something.
  expect(open.mock.calls.map(([to]) => to)).toEqual(["mailto:a@b.example"]);
  // A script that had run would have left "run" as the title.
  expect([address(), document.title]).toEqual(["/start", ""]);
  open.mockRestore();
  warn.mockRestore();
});

test("links in stored text lead where the application's own do", () => {
  draw(
    <RenderHtml
      html={`<p>text <a id="path" href="/people?a=1#b"><b>People</b></a> <a id="whole" href="${location.origin}/agenda?b=2">Agenda</a>
        <a id="tab" href="/people" target="_blank">x</a> <a id="outside" href="https://other.example/a">x</a>
        <a id="other-host" href="//other.example/a">x</a> <a id="mail" href="mailto:a@b.example">x</a> <a id="none">x</a></p>`}
    />,
  );
  // A click on the text beside the links is not taken over.
  expect(click("p")).toBeUndefined();
  // The click lands on the bold text, so the link around it has to be found.
  expect(click("#path b")).toBe("/people?a=1#b");
  expect(click("#whole")).toBe("/agenda?b=2");
  for (const left of ["#tab", "#outside", "#other-host", "#mail", "#none"])
    expect(click(left)).toBeUndefined();
  // With the handlers off, even a path within the site is left to the browser.
  draw(<RenderHtml disableClickHandlers html='<a id="path" href="/people">People</a>' />);
  expect(click("#path")).toBeUndefined();
});

// A paragraph that held nothing but a picture goes with it, while a picture that is the whole text
// stays.
test.each([
  [{}, '<p onclick="x()">a<script>x()</script></p>', "<p>a</p>"],
  [
    { shouldCleanImages: true },
    '<p class="a-node">a</p><p class="i"><img src="b"></p><img src="c">',
    '<p class="a-node">a</p>',
  ],
  [{ shouldCleanImages: true }, '<img src="b">', '<img src="b">'],
  // What looks like a tag within an attribute must not become one when the picture is taken away.
  [{ shouldCleanImages: true }, '<p>a</p><img alt="><svg onload=x()>" src="b">', "<p>a</p>"],
])("with %o stored text is shown without what must not be there", (options, html, expected) => {
  draw(<RenderHtml {...options} as="article" html={html} />);
  expect(page.querySelector("article")?.innerHTML).toBe(expected);
});

test("a link to a video becomes its player", () => {
  const link = "https://www.youtube.com/watch?v=dQw4w9WgXcQ";
  draw(<RenderHtml shouldEmbedVideos html={`<p><a href="${link}">${link}</a></p>`} />);
  // Only the video's id is looked for, so the rest of the player's address may change.
  expect(page.querySelector("iframe")?.src).toContain("dQw4w9WgXcQ");
});

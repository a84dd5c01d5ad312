/*
 * Checks shared interface blocks by drawing them into a page and reading the resulting DOM, with
 * the real store and local collections behind them. The tests share one page, one store and one
 * record of past page text, and `close` and the observer's disconnect clean up at the end. Clicks
 * go through `settle`, so that the expectations after them can read the updated page.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections/filters/filters";
import { getCollection } from "korvessa-platform/collection/registry";
import { ConfirmAction } from "korvessa-ui/components/shared/confirm-action";
import { DashboardDownloadCsv } from "korvessa-ui/components/shared/dashboard-download-csv";
import FormAlert from "korvessa-ui/components/shared/form-alert";
import { FormattedMeetingDay } from "korvessa-ui/components/shared/formatted-meeting-day";
import { GalleryWidget } from "korvessa-ui/components/shared/gallery-widget";
import { getListReduxTableDefaults } from "korvessa-ui/components/shared/list-helpers";
import { ModalOverlayMenu } from "korvessa-ui/components/shared/modal-overlay-menu";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import { DateTimeLocaleProviderContext } from "korvessa-ui/contexts/date-time-locale";
import { openPage, settle } from "korvessa-ui/testing";
import moment from "korvessa-utilities/common/dates";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import { afterAll, expect, test, vi } from "vitest";

openCache();
const { page, draw, close } = openPage(store);
afterAll(close);

/**
 * The event must bubble to reach React's listeners at the root, and be cancelable for
 * `preventDefault` to have an effect. A missing element is no error here; the expectation that
 * follows has to notice it.
 */
const click = (element: Element | null | undefined): void =>
  settle(() => element?.dispatchEvent(new MouseEvent("click", { bubbles: true, cancelable: true })));

/** What has been on the page. A notice goes by itself, perhaps before a busy machine looks for it. */
const said = new Set<string>();
/**
 * Each batch of changes adds the whole text of the body, so a notice stays on record after it has
 * gone.
 */
const listener = new MutationObserver(() => said.add(document.body.textContent ?? ""));
listener.observe(document.body, { childList: true, characterData: true, subtree: true });
afterAll(() => listener.disconnect());

test("what cannot be undone is done after asking, and says when it has failed", async () => {
  // Listens on the parent, to prove that no click within the dialog or on its button gets through.
  const around = vi.fn();
  // Fails at once by handing a reason to `done`, which leads to the notice sought at the end.
  const remove = vi.fn((done: (error?: unknown) => void) => done({ reason: "Somebody needs it" }));
  draw(
    <div onClick={around}>
      <ConfirmAction onAction={remove} dispatch={store.dispatch} okText="Remove" title="Really?">
        <b id="question">For good?</b>
      </ConfirmAction>
    </div>,
  );
  // Searches the whole document, since a dialog need not be drawn inside `page`, and does so
  // afresh at each call.
  const question = () => document.getElementById("question");
  click(page.querySelector("button"));
  // The question may appear some time after the click, hence the wait.
  await vi.waitFor(() => expect(question()).not.toBeNull());
  // A click on the question's text is no consent: the action must not run, nor the parent hear of
  // it.
  click(question());
  expect(remove).not.toHaveBeenCalled();
  click([...document.querySelectorAll("button")].find(({ textContent }) => textContent === "Remove"));
  expect(remove).toHaveBeenCalledOnce();
  // The dialog closes although the action has failed; the failure is told by the notice instead.
  expect(question()).toBeNull();
  expect(around).not.toHaveBeenCalled();
  await vi.waitFor(() => expect([...said].join()).toContain("Somebody needs it"));
});

test("a menu of further actions closes with a choice or a tap beside it, and is not there without any", () => {
  const [choose, onShow] = [vi.fn(), vi.fn()];
  // The menu may stay in the page while closed, so the class decides and not its presence.
  const isOpen = () => page.querySelector(".modalOverlayMenu:not(.m-hidden)") !== null;
  const trigger = () => page.querySelector("[data-cy=modal-overlay-trigger]");
  draw(
    <ModalOverlayMenu>
      {false}
      <>{null}</>
    </ModalOverlayMenu>,
  );
  // `false` and a fragment around `null` count as no entries, so not even the trigger is drawn.
  expect(page.innerHTML).toBe("");
  draw(
    <ModalOverlayMenu onShow={onShow}>
      <>
        {false}
        <button id="entry" onClick={choose} />
      </>
      text
    </ModalOverlayMenu>,
  );
  click(trigger());
  expect(isOpen()).toBe(true);
  click(page.querySelector("#entry"));
  // The choice runs its own handler once and closes the menu too.
  expect([isOpen(), choose.mock.calls.length]).toEqual([false, 1]);
  click(trigger());
  settle(() =>
    document.activeElement?.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape", bubbles: true })),
  );
  // Escape closes the menu and gives the focus back to the trigger, so keyboard users keep their
  // place.
  expect([isOpen(), document.activeElement]).toEqual([false, trigger()]);
  // Two rounds so far, the first closed by a choice and the second by Escape, each reported once
  // on opening and once on closing.
  expect(onShow.mock.calls).toEqual([[true], [false], [true], [false]]);
  click(trigger());
  // A click on the list, but on none of its entries, leaves the menu open; one on the surface
  // around it closes it.
  click(page.querySelector(".modalOverlayMenu_list"));
  expect(isOpen()).toBe(true);
  click(page.querySelector(".modalOverlayMenu"));
  expect(isOpen()).toBe(false);
});

// The rows fix the order of precedence: success, warning, single error, list of errors. Errors
// show only with `dirty` or `submitFailed`, as the last two rows, which have neither, stay silent.
test.each([
  [{ successMessage: "Saved", errors: ["No"], dirty: true }, "m-success", ["Saved"]],
  [{ warningMessage: "Careful", error: "No", submitFailed: true }, "m-warning", ["Careful"]],
  [{ error: "No", errors: ["a", "b"], submitFailed: true }, "m-error", ["No"]],
  [{ errors: ["a", "b"], dirty: true }, "m-error", ["a", "b"]],
  [{ errors: ["a"], error: "" }, undefined, []],
  [{ error: "No" }, undefined, []],
])("a form of which %o is known says %s", (form, kind, messages) => {
  draw(<FormAlert {...form} />);
  const alert = page.querySelector(".form-alert");
  // Without a kind both sides are undefined, which holds only if there is no alert at all. An
  // alert without the class would give false and fail.
  expect(alert?.classList.contains(kind ?? "")).toBe(kind && true);
  expect(Array.from(page.querySelectorAll("p"), ({ textContent }) => textContent)).toEqual(messages);
});

// A limit in the filter cuts the items and offers a link if more exist: 3 items at a limit of 2
// show "ab" and "View more". Without one, the widget's limit of 2 decides on the pager: a count of
// 3 needs it, a count of 2 does not.
test.each([
  [{ limit: 2 }, 3, "ab", "View more"],
  [{ limit: 3 }, 3, "abc", undefined],
  [{}, 3, "abc", "PreviousNext"],
  [{}, 2, "abc", undefined],
])("a gallery with the filter %o of %i items shows %s and %s", (widgetConfigFilter, count, items, more) => {
  const Loader = ({ direction }: Readonly<{ direction: string }>) => <i>{direction}</i>;
  const PaginableManager = {
    LoaderTop: () => <Loader direction="Previous" />,
    LoaderBottom: () => <Loader direction="Next" />,
  };
  draw(
    <GalleryWidget
      items={["a", "b", "c"]}
      count={count}
      limit={2}
      widgetConfigFilter={widgetConfigFilter}
      systemPageType={TYPES.ATTENDEES}
      mapGalleryItem={(item) => <b key={item}>{item}</b>}
      PaginableManager={PaginableManager}
      styleName={styleNameDefault}
    />,
  );
  // The items come first; the link or the pager, if there is one, is the second child.
  const [shown, rest] = page.children;
  expect([shown?.textContent, rest?.textContent]).toEqual([items, more]);
  if (more === "View more") expect(rest?.getAttribute("href")).toMatch(/^\/people#\/\?.*&enableGoBack$/);
});

test("a list begins as its administrators have saved it", () => {
  getCollection("filters").table.insert({
    _id: "filter",
    widgetConfigIds: ["list"],
    limit: 50,
    sortBy: [{ field: "name" }],
  });
  // The sort order where nothing has been saved.
  const start = [{ field: "updatedAt", order: 1 }];
  // No filter belongs to this id, so the defaults hold. In the next case the caller's 5 replaces
  // the 20.
  expect(getListReduxTableDefaults({ widgetConfigId: "other" })).toEqual({ sortBy: start, limit: 20 });
  expect(getListReduxTableDefaults({}, { limit: 5 })).toEqual({ sortBy: start, limit: 5 });
  // What was saved wins over the caller: 50, not 5. The saved sort field has no order and gets -1.
  expect(getListReduxTableDefaults({ widgetConfigId: "list" }, { limit: 5 })).toEqual({
    sortBy: [{ field: "name", order: -1 }],
    limit: 50,
  });
  // Grouped lists get a limit far above a usual page; the test leaves the exact number open.
  const grouped = { widgetConfig: { groupSortType: "BY_TYPE" } };
  expect(getListReduxTableDefaults(grouped).limit).toBeGreaterThan(1000);
});

// Both rows draw the same day, so only the order of day and month differs.
test.each([
  [true, "Tue, Mar 7"],
  [false, "Tue, 7 Mar"],
])("where the month comes first (%s) a day is %s", (isUSDateFormat, expected) => {
  draw(
    <DateTimeLocaleProviderContext value={{ isUSDateFormat }}>
      <FormattedMeetingDay date={moment("2023-03-07T12:00:00")} separator=", " />
    </DateTimeLocaleProviderContext>,
  );
  expect(page.textContent).toBe(expected);
});

// Without a tag the control is a link that acts as a button; the second row asks for a real one.
test.each([
  [undefined, '<a role="button" href="#0" class="c dashboard-history-metrics_csv">'],
  ["button", '<button class="c dashboard-history-metrics_csv">'],
] as const)("a table can be asked for with a %s", (tag, html) => {
  const load = vi.fn();
  draw(<DashboardDownloadCsv tag={tag} className="c" onClick={load} />);
  // Only the opening tag is compared, so the content may change freely.
  expect(page.innerHTML.startsWith(html)).toBe(true);
  click(page.firstElementChild);
  // The handler has run once, and the hash is still empty: the link's `#0` has not been followed.
  expect([load.mock.calls.length, location.hash]).toEqual([1, ""]);
});

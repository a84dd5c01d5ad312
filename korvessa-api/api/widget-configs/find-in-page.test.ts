/*
 * Stores a small tree of widgets and asks which types can be reached from the page's content,
 * including a tree with a loop and pages with no content.
 */
import { afterAll, expect, test } from "vitest";
import { findWidgetInPage } from "korvessa-api/api/widget-configs/find-in-page";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const event = await TestEvent.start();
afterAll(() => event.stop());

test("a widget is found at any depth, also when the tree leads back to itself", () => {
  const { communityId } = event;
  const widget = (_id: string, widgetType: string, childrenIds: string[] = []) =>
    event.store(COLLECTIONS_NAMES.WIDGET_CONFIGS, { _id, communityId, widgetType, childrenIds });
  // The column leads back to the content, and "missing" has no record: neither may stop the search
  // or make it endless.
  widget("content", "GROUP", ["column", "missing"]);
  widget("column", "COLUMN", ["tab", "content"]);
  widget("tab", "TAB", ["messages"]);
  widget("messages", "MESSAGES_LIST");
  const page = { communityId, contentId: "content" };
  // "MAP" is in no widget, so this search ends after the whole tree has been walked.
  expect(["MESSAGES_LIST", "GROUP", "MAP"].map((type) => findWidgetInPage(page, type))).toEqual([
    true,
    true,
    false,
  ]);
  expect([findWidgetInPage({ communityId }, "GROUP"), findWidgetInPage(undefined, "GROUP")]).toEqual([
    false,
    false,
  ]);
});

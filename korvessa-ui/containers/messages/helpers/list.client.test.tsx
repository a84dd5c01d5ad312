/*
 * Draws the list under the user agent of a phone and checks that the window has reached its ref
 * callback by the time the layout effect of the component around it runs.
 */
import store from "imports/ui/store";
import type { ListElement } from "korvessa-ui/composers/paginable/scroller";
import { List } from "korvessa-ui/containers/messages/helpers/list";
import { openPage } from "korvessa-ui/testing";
import { useLayoutEffect, useRef } from "korvessa-vendor/react";
import { expect, test, vi } from "vitest";

test("on a phone whoever draws the list knows at once that the page is scrolled", () => {
  vi.spyOn(navigator, "userAgent", "get").mockReturnValue("Mozilla/5.0 (iPhone; CPU iPhone OS 17_2) Mobile");
  const found = vi.fn();
  function Around() {
    const scrolled = useRef<ListElement | null>(null);
    // Layout effects of a child run before those of its parent. Had the list used a passive
    // effect, the ref would still be null here.
    useLayoutEffect(() => found(scrolled.current === window), []);
    return <List paginableRef={(element) => void (scrolled.current = element)} />;
  }
  const { draw, close } = openPage(store);
  draw(<Around />);
  expect(found).toHaveBeenCalledWith(true);
  close();
  vi.restoreAllMocks();
});

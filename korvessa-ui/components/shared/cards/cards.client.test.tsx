/*
 * Draws cards and labels into a test page with the real store, and checks class names, text, links
 * and the router's path. The cache is opened and the page made once, then shared by the tests,
 * each of which draws what it needs. The first test depends on its order of steps, because the
 * chosen ids and the path carry over from one click to the next.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import { Card } from "korvessa-ui/components/shared/cards/card";
import { sortSpeakers } from "korvessa-ui/components/shared/cards/meeting-card";
import { Label } from "korvessa-ui/components/shared/labels/label";
import { openPage, settle } from "korvessa-ui/testing";
import { CARD_TYPES } from "korvessa-utilities/constants/card";
import { stringToObject } from "korvessa-utilities/common/url/query-string-helper";
import { afterAll, expect, test } from "vitest";

openCache();
const { page, draw, close } = openPage(store);
afterAll(close);
const path = () => store.getState().routing.locationBeforeTransitions?.pathname;
/**
 * React listens at the root, so the event has to bubble, and `preventDefault` works only on a
 * cancelable one. A missing element is passed over, and the expectation after it has to notice.
 */
const click = (element: Element | null): void =>
  settle(() => element?.dispatchEvent(new MouseEvent("click", { bubbles: true, cancelable: true })));

const Body = ({ item }: Readonly<{ item: Readonly<{ _id: string; tracks?: readonly unknown[] }> }>) => (
  <b>{item._id}</b>
);

test("a card leads to its page, and can be chosen without going there", () => {
  // React does not know of changes to this array. The card reads it while drawing, so it is drawn
  // again before the click that should take the choice back.
  const chosen: string[] = [];
  const drawCard = (shouldGoToDetailByButton: boolean) =>
    draw(
      <Card
        Component={Body}
        type={CARD_TYPES.MEETING}
        item={{ _id: "one", tracks: [{}] }}
        linkTo="/one"
        shouldGoToDetailByButton={shouldGoToDetailByButton}
        isSelected={(id) => chosen.includes(id)}
        select={(id) => chosen.push(id)}
        unselect={() => chosen.pop()}
      />,
    );
  drawCard(false);
  // One track on a meeting keeps "m-trackless" away, and `linkTo` without a button of its own
  // brings "m-link".
  expect(page.firstElementChild?.className).toBe("flexcard m-link");
  click(page.querySelector(".flexcard_checkbox"));
  // The checkbox stops the click on its way down, so the link around it never navigates.
  expect([chosen, path()]).toEqual([["one"], "/"]);
  drawCard(false);
  click(page.querySelector(".flexcard_checkbox"));
  expect([chosen, path()]).toEqual([[], "/"]);
  click(page.querySelector("b"));
  expect(path()).toBe("/one");
  drawCard(true);
  expect(page.firstElementChild?.className).toBe("flexcard");
  // With it all buttons on the card would be.
  expect(page.firstElementChild?.hasAttribute("aria-disabled")).toBe(false);
});

test("speakers stand by last name in the order of characters, or as they were entered", () => {
  const speakers = [
    { lastName: "diaz", membership: { position: 1 } },
    { lastName: "Zorn", membership: { position: 3 } },
    { lastName: "Abel", membership: { position: 2 } },
  ];
  const names = (byPosition?: boolean) => sortSpeakers(speakers, byPosition).map(({ lastName }) => lastName);
  // Capitals come before small letters in character order, so "Zorn" stands before "diaz". By
  // position the order is 1, 2, 3, and no speakers give an empty list.
  expect([names(), names(true), sortSpeakers(undefined)]).toEqual([
    ["Abel", "Zorn", "diaz"],
    ["diaz", "Abel", "Zorn"],
    [],
  ]);
});

test("a label is shortened, can be read on its colour, and leads to all that carry it", () => {
  const style = (color: string) => {
    draw(<Label name={"n".repeat(41)} color={color} filled />);
    expect(page.textContent).toBe(`${"n".repeat(40)}...`);
    return page.querySelector("span")?.style.color;
  };
  expect([style("#ffee88"), style("#102030")]).toEqual(["rgb(0, 0, 0)", "rgb(255, 255, 255)"]);
  draw(<Label name="Water" labelId="w" fieldKey="Tracks" linkToSearch linkToSearchBaseUrl="/people" />);
  // The search stands behind the "#". Without a link both parts are undefined, and the
  // expectations fail instead of the destructuring.
  const [base, search] = page.querySelector("a")?.getAttribute("href")?.split("#") ?? [];
  expect(base).toBe("/people");
  expect(stringToObject(`#${search}`)).toMatchObject({
    searchByFields: ["labelsIds"],
    searchByComparators: ["$eq"],
    searchByFieldKeys: ["Tracks"],
    searchByValues: ["w"],
  });
});

import { keepTranslated } from "imports/startup/client/keep-translated";
import { openPage } from "korvessa-ui/testing";
import { afterAll, expect, test } from "vitest";

keepTranslated();
const { page, draw, close } = openPage();
afterAll(close);

/** As browsers do it: some put the translation before the text, and take that out then. */
function translate(isInSteps: boolean): void {
  const texts = document.createTreeWalker(page, NodeFilter.SHOW_TEXT);
  const all: Node[] = [];
  while (texts.nextNode()) all.push(texts.currentNode);
  for (const text of all) {
    const translation = document.createElement("font");
    translation.innerHTML = `<font>${text.nodeValue?.toUpperCase()}</font>`;
    if (!(text instanceof Text) || text.parentElement?.closest("font")) continue;
    if (isInSteps) text.before(translation);
    if (isInSteps) text.remove();
    else text.replaceWith(translation);
  }
}

const Card = ({ seats, isJoined }: Readonly<{ seats: number; isJoined: boolean }>) => (
  <p>
    {isJoined ? "Joined" : "Join"} <b /> {!isJoined && "now: "}
    {seats} left
  </p>
);

test.each([false, true])("texts of a translated page go on to change (put in by steps: %j)", (isInSteps) => {
  draw(<Card key={String(isInSteps)} seats={12} isJoined={false} />);
  translate(isInSteps);
  expect(page.textContent).toBe("JOIN  NOW: 12 LEFT");
  draw(<Card key={String(isInSteps)} seats={11} isJoined />);
  expect(page.textContent).toBe("Joined  11 LEFT");
  translate(isInSteps);
  draw(<Card key={String(isInSteps)} seats={11} isJoined={false} />);
  expect(page.textContent).toBe("Join  now: 11 LEFT");
});

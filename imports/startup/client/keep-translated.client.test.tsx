/*
 * Changes the texts of a drawn paragraph as translating browsers do, then has React draw it again
 * and compares the whole text. Each way of translating gets a paragraph of its own through the
 * key, since the cases share one page.
 */
import { keepTranslated } from "imports/startup/client/keep-translated";
import { openPage } from "korvessa-ui/testing";
import { afterAll, expect, test } from "vitest";

keepTranslated();
const { page, draw, close } = openPage();
afterAll(close);

/** Some put the translation before the text, and take that out then. */
function translateTexts(isInSteps: boolean): void {
  const texts = document.createTreeWalker(page, NodeFilter.SHOW_TEXT);
  // The texts are gathered before the first is replaced, because the walker would lose its way in
  // a tree that changes under it.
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

/** Safari takes out all that a paragraph has, and puts it in again with other texts. */
function translateParagraph(): void {
  const paragraph = page.querySelector("p");
  const nodes = [...(paragraph?.childNodes ?? [])];
  for (const node of nodes.toReversed()) node.remove();
  const isText = (node: Node): node is Text => node instanceof Text;
  // Elements go back as the same nodes, and texts as new ones that React has never seen.
  paragraph?.append(...nodes.map((node) => (isText(node) ? new Text(node.data.toUpperCase()) : node)));
}

const Card = ({ seats, isJoined }: Readonly<{ seats: number; isJoined: boolean }>) => (
  <p>
    {isJoined ? "Joined" : "Join"} <b /> {!isJoined && "now: "}
    {seats} left
  </p>
);

test.each([
  ["text by text", () => translateTexts(false)],
  ["in steps", () => translateTexts(true)],
  ["by paragraphs", translateParagraph],
])("texts of a page that was translated %s go on to change", (way, translate) => {
  draw(<Card key={way} seats={12} isJoined={false} />);
  translate();
  expect(page.textContent).toBe("JOIN  NOW: 12 LEFT");
  // This changes "Join" and 12 in place and takes "now: " out. The third drawing puts "now: " in
  // again before the number.
  draw(<Card key={way} seats={11} isJoined />);
  expect(page.textContent).toBe("Joined  11 left");
  translate();
  draw(<Card key={way} seats={11} isJoined={false} />);
  expect(page.textContent).toBe("Join  now: 11 left");
});

/*
 * Checks that only a double-quoted image source is led through the page's own origin, unencoded,
 * and that empty html gives null.
 */
import { expect, test } from "vitest";
import { proxyExternalImage } from "korvessa-utilities/lib/communications";

test("images of a campaign come through the app's own address", () => {
  const html = `<p><img alt="a" src="https://x.example/a.png?b=1"><img src='b.png'></p>`;
  expect(proxyExternalImage(html)).toBe(
    `<p><img alt="a" src="${location.origin}/?campaignResourceUrl=https://x.example/a.png?b=1"><img src='b.png'></p>`,
  );
  expect(proxyExternalImage("")).toBeNull();
});

/*
 * Checks what records answer after a write: whether a style has changed, which timestamp bundles a
 * write renews, and that a duplicated image gets an id of its own.
 */
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { ImagesCollection } from "korvessa-collections/collections/images";
import { TimestampBundles } from "korvessa-collections/collections/meta/timestamp-bundles";
import { StyleSettingsCollection } from "korvessa-collections/collections/style-settings";
import { beforeEach, expect, test } from "vitest";

beforeEach(() => void testStore());

const communityId = randomId();

test("a style tells whether it was changed, and what browsers keep of it is renewed", async () => {
  const id = StyleSettingsCollection.insert({
    type: "TextWidget",
    communityId,
    styles: { alignment: "left" },
  });
  expect(StyleSettingsCollection.findOne(id)?.isModified()).toBe(false);
  // Lets the clock move on, so that insert and update don't fall on the same millisecond.
  await new Promise((resolve) => setTimeout(resolve, 2));
  StyleSettingsCollection.update(id, { $set: { styles: { alignment: "right" } } });
  expect(StyleSettingsCollection.findOne(id)?.isModified()).toBe(true);
  const stamps = TimestampBundles.table.find({ selector: { communityId } });
  // Compared as sets, so neither the order of the stamps nor a repeated bundle matters.
  expect(new Set(stamps.map(({ bundle }) => bundle))).toEqual(new Set(["INITIAL_DATA", "SSR_STYLE"]));
});

test("a copy of an image is another one", () => {
  const id = ImagesCollection.insert({ url: "/a.png", communityId });
  const copy = ImagesCollection.findOne(id)?.duplicate();
  // The id serves as a pattern that the copy's id must not match, while url and communityId must
  // come over unchanged.
  expect(copy).toEqual({ _id: expect.not.stringMatching(id), url: "/a.png", communityId });
});

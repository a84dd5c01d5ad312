/*
 * Gives three user ids a stored file and an image each, while only "bob" exists as a user. After
 * the migration just ann's image is gone.
 */
import { forgetPhotos } from "imports/startup/server/migrations/forget-photos";
import "korvessa-collections/collections";
import { getCollection } from "korvessa-platform/collection/registry";
import { testStore } from "korvessa-platform/store/testing";
import { ownFiles, toUpload } from "korvessa-utilities/lib/files/own-files";
import { expect, test } from "vitest";

test("the photos of those who were deleted before go, and nobody else's pictures", async () => {
  const store = testStore();
  const images = getCollection("images");
  getCollection("users").table.insert({ _id: "bob" });
  for (const userId of ["ann", "bob", "operator"]) {
    const file = {
      _id: `${userId}-${"x".repeat(43)}`,
      userId,
      filename: userId,
      mimetype: "image/png",
      size: 1,
    };
    ownFiles.insert({ ...file, createdAt: new Date() });
    // The image gets the address made from the same file, which is what links the two.
    const { url } = toUpload({ ...file, createdAt: new Date() });
    images.table.insert({ _id: userId, communityId: "fair", url });
  }
  await forgetPhotos.run(store);
  expect(images.find({}).map(({ _id }) => _id)).toEqual(["bob", "operator"]);
  // The file's record stays and is only marked with leftAt; files of the other two remain
  // unmarked.
  expect(ownFiles.find({ leftAt: { $ne: null } }).map(({ userId }) => userId)).toEqual(["ann"]);
});

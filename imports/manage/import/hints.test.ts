import { hintAtPictures } from "imports/manage/import/hints";
import { expect, test } from "vitest";

test.each([
  ["otto.jpg", 1],
  ["www.pictures.example/otto.jpg", 1],
  ["https://pictures.example/otto.jpg", 0],
  ["/uploads/otto", 0],
  ["", 0],
])("a picture at %j brings %i hints", (Portrait, count) => {
  const records = [{ Name: "Otto", Portrait }];
  expect(hintAtPictures(records, { Name: "firstName", Portrait: ["photo"] })).toHaveLength(count);
});

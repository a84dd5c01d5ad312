import { inOrderOfTracks } from "korvessa-ui/components/meetings/table/bands";
import { expect, test } from "vitest";

test("the meetings of one time stand in the order of their tracks, else as they came", () => {
  const meetings = [
    { name: "free" },
    { name: "second", tracks: [{ position: 1 }] },
    { name: "first and third", tracks: [{ position: 2 }, { position: 0 }] },
    { name: "second, too", tracks: [{ position: 1 }] },
    { name: "free, too", tracks: [] },
  ];
  const names = ["first and third", "second", "second, too", "free", "free, too"];
  expect(inOrderOfTracks(meetings).map(({ name }) => name)).toEqual(names);
});

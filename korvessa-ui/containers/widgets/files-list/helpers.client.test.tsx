/*
 * Draws small lists through fileListComposer over records put into the files collection, and
 * checks two things: the order of the files, and the release of a held-back video after the time
 * until the start changes under a running wait.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections/first";
import "korvessa-collections/collections/files/files";
import "korvessa-collections/collections/meetings/meetings";
import { getCollection } from "korvessa-platform/collection/registry";
import { fileListComposer } from "korvessa-ui/containers/widgets/files-list/helpers";
import type { FileLists } from "korvessa-ui/containers/widgets/files-list/sort-files";
import { openPage } from "korvessa-ui/testing";
import { expect, test, vi } from "vitest";

openCache();
const { page, draw } = openPage(store);

test("files stand in the order in which their owner has them, whatever the device found first", async () => {
  // Inserted in another order than filesIds has, so the expected text can't come from the order of
  // insertion.
  for (const _id of ["second", "third", "first"])
    getCollection("files").table.insert({ _id, communityId: "community", type: "FILE_UPLOADED" });
  const List = fileListComposer(({ nonVideos }: FileLists) => nonVideos.map(({ _id }) => _id).join(" "));
  const organization = { _id: "booth", filesIds: ["first", "second", "third"] };
  draw(<List organization={organization} />);
  await vi.waitFor(() => expect(page.textContent).toBe("first second third"));
});

test("a film that is kept back until the start appears also when the clock was set back meanwhile", async () => {
  getCollection("files").table.insert({ _id: "film", communityId: "community", type: "VIDEO_UPLOADED" });
  const drawn = vi.fn();
  const List = fileListComposer(({ files, videos }: FileLists) => {
    drawn();
    return `${files.length} ${videos.length}`;
  });
  // Held back means more than 300 ms to the start. At 310 the film is still hidden, and the first
  // timer is set for 310 - 300 = 10 ms.
  let left = 310;
  const getDurationUntilStart = () => ({ asMilliseconds: () => left });
  const meeting = { _id: "premiere", filesIds: ["film"], releaseVideoOnStart: true, getDurationUntilStart };
  draw(<List meeting={meeting} />);
  await vi.waitFor(() => expect(page.textContent).toBe("1 0"));
  const before = drawn.mock.calls.length;
  // Another draw while `left` is still 310 shows that a round has passed without releasing the
  // film.
  await vi.waitFor(() => expect(drawn.mock.calls.length).toBeGreaterThan(before));
  // 0 is no longer above 300, so the next round moves the film into videos and the text turns from
  // "1 0" to "1 1".
  left = 0;
  await vi.waitFor(() => expect(page.textContent).toBe("1 1"));
});

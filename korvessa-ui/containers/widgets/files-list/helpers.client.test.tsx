import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections/first";
import "korvessa-collections/collections/files/files";
import { getCollection } from "korvessa-platform/collection/registry";
import { fileListComposer } from "korvessa-ui/containers/widgets/files-list/helpers";
import type { FileLists } from "korvessa-ui/containers/widgets/files-list/sort-files";
import { openPage } from "korvessa-ui/testing";
import { expect, test, vi } from "vitest";

openCache();
const { page, draw } = openPage(store);

test("files stand in the order in which their owner has them, whatever the device found first", async () => {
  for (const _id of ["second", "third", "first"])
    getCollection("files").table.insert({ _id, communityId: "community", type: "FILE_UPLOADED" });
  const List = fileListComposer(({ nonVideos }: FileLists) => nonVideos.map(({ _id }) => _id).join(" "));
  const organization = { _id: "booth", filesIds: ["first", "second", "third"] };
  draw(<List organization={organization} />);
  await vi.waitFor(() => expect(page.textContent).toBe("first second third"));
});

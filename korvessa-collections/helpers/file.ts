/*
 * Marks the files that belong to something else as removed, after ending their scheduled streams,
 * and passes on the functions that switch such a stream on or off.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { endScheduledStreams } from "korvessa-collections/helpers/scheduled-stream";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Marks the files of something that goes as removed. */
export function removeAssociatedFiles({
  filesIds = [],
  communityId,
}: Readonly<{ filesIds?: readonly string[] | undefined; communityId: string }>): void {
  // A missing list counts as an empty one, and neither call below is made.
  if (filesIds.length === 0) return;
  endScheduledStreams(filesIds, communityId);
  const options = { noHooks: true, defer: true, skipJob: true };
  getCollection(COLLECTIONS_NAMES.FILES).removeManyBy(
    "ids",
    { ids: [...filesIds] },
    { communityId },
    options,
  );
}

export { disableScheduledStream, enableScheduledStream } from "korvessa-collections/helpers/scheduled-stream";

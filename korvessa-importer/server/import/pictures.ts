import type { Outcome } from "korvessa-importer/server/import/context";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Run } from "korvessa-importer/server/import/whole-runs";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { hasFileService } from "korvessa-utilities/lib/files/own-files";
import { storeImageOnFilestack } from "korvessa-utilities/lib/files/filestack";

const { IMPORT_RUN_IMAGE_DOWNLOADS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** Notes a picture that a row has brought. Where there is a file service, that will keep it. */
export function notePicture({ _id: importRunId, communityId }: Run, { written }: Outcome): void {
  const imageUrl = textOf(written, "importedImageUrl");
  if (!imageUrl || !hasFileService()) return;
  const download = { importRunId, communityId, imageUrl };
  const downloads = getCollection(IMPORT_RUN_IMAGE_DOWNLOADS);
  if (!downloads.findOne(download)) downloads.insert({ ...download, downloaded: false });
}

/** Brings the pictures of a run to the file service. One that it cannot get is shown from where it is. Answers how many it has. */
export async function keepPictures(
  { _id: importRunId, communityId }: Run,
  signal: AbortSignal,
): Promise<number> {
  const downloads = getCollection(IMPORT_RUN_IMAGE_DOWNLOADS);
  for (const { _id, imageUrl } of downloads.find({ importRunId, communityId, downloaded: false }).fetch()) {
    signal.throwIfAborted();
    const stored = await storeImageOnFilestack({ url: imageUrl });
    if (!stored) continue;
    getCollection(PEOPLE_PROFILES).update(
      { communityId, importedImageUrl: imageUrl, "picture.url": imageUrl },
      { $set: { picture: { url: stored.url } } },
      { communityId, multi: true },
    );
    downloads.update(_id, { $set: { downloaded: true, fileId: stored.url } });
  }
  return downloads.find({ importRunId, communityId, downloaded: true }).count();
}

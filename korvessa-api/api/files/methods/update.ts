/*
 * Saves changes to a file through a chain in which the last mixin listed runs first. changingFile
 * therefore checks the right and strips fields before the others see the changes,
 * limitHighlightedFile can still refuse just before the write, and streamingVideo acts on its way
 * back, once the file is saved.
 */
import { limitHighlightedFile } from "korvessa-api/api/files/methods/limit-highlighted-file";
import { changingFile } from "korvessa-api/api/files/methods/rights";
import { streamingVideo } from "korvessa-api/api/files/methods/streaming-video";
import { scoped, updatable } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import updateSchema from "korvessa-schema/api/meetings/files/update";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Changes what is said of a file. Answers how many have changed. */
const update = new ValidatedMethod<DocumentOf<typeof updateSchema>, number>({
  name: "files#update",
  schema: updateSchema,
  authorizable: { loggedInOnly: true },
  mixins: [updatable(COLLECTIONS_NAMES.FILES), limitHighlightedFile, streamingVideo, changingFile, scoped],
});

export default update;

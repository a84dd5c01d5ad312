import { addingFile } from "korvessa-api/api/files/methods/rights";
import { streamingVideo } from "korvessa-api/api/files/methods/streaming-video";
import { creatable, scoped } from "korvessa-api/utils/methods";
import { personAttached } from "korvessa-api/utils/methods/person-attached";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import createSchema from "korvessa-schema/api/meetings/files/create";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Adds a file to a meeting or an organisation. Answers its id. */
const create = new ValidatedMethod<DocumentOf<typeof createSchema>, string>({
  name: "files#create",
  schema: createSchema,
  authorizable: { loggedInOnly: true },
  mixins: [
    // Each booth may have its "Price list", and each session the same handout.
    creatable(COLLECTIONS_NAMES.FILES, {
      uniqBy: ["communityId", "_meetingId", "_organizationId", "size", "filename", "name"],
    }),
    personAttached(),
    streamingVideo,
    addingFile,
    scoped,
  ],
});

export default create;

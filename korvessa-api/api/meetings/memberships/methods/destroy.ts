import { scoped } from "korvessa-api/utils/methods";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const argumentSchema = schema({ personId: Id, meetingIds: Array, "meetingIds.$": Id }).extend(scopedSchema);

/** Takes meetings off the caller's own agenda, whomever they name. */
const membershipsDestroy = new ValidatedMethod<DocumentOf<typeof argumentSchema>, void>({
  name: "meetings/memberships#destroy",
  schema: argumentSchema,
  isCleaned: true,
  authorizable: { extractors: { getPersonId: ({ personId }) => personId } },
  mixins: [scoped],
  run({ meetingIds }) {
    collectionHere(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).removeBy("owner", {
      ...participant(this),
      meetingIds,
    });
  },
});

export default membershipsDestroy;

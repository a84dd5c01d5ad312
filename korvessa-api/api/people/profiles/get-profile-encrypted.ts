/*
 * Hands out the encrypted personal data of one profile as a read that changes nothing. The access
 * rule receives personId through its extractor, and the lookup is left to the profiles collection.
 */
import { scoped } from "korvessa-api/utils/methods";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const argumentSchema = schema({ personId: Id }).extend(scopedSchema);

/** The caller's name and address for links to an outside service that shares the community's key. */
export const getProfileEncrypted = new ValidatedMethod<
  DocumentOf<typeof argumentSchema>,
  Readonly<Record<string, string>> | null
>({
  name: "people/profiles#getProfileEncrypted",
  schema: argumentSchema,
  isCleaned: true,
  isRead: true,
  authorizable: { extractors: { getPersonId: ({ personId }) => personId } },
  mixins: [scoped],
  run({ personId }) {
    // A simulated run ends before the collection is asked, so callers must cope with null.
    if (this.isSimulation) return null;
    // The community of the lookup comes from the method's context; run takes nothing but personId
    // from the arguments.
    const { communityId } = participant(this);
    return getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findEncryptedPIIData({ personId, communityId });
  },
});

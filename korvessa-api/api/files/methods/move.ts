/*
 * Reorders files within one community. The community is worked out from the two files and not
 * taken from the argument, then handlingFiles checks the caller's right, and only then does the
 * collection move the file. The argument has the shape that moving profile attributes uses, with
 * the scope added.
 */
import { handlingFiles } from "korvessa-api/api/files/methods/rights";
import { scoped } from "korvessa-api/utils/methods";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { move as moveSchema } from "korvessa-schema/api/profiles/attributes/move";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const argumentSchema = moveSchema.extend(scopedSchema);

/** The community of both files; nothing when they have none in common. */
function sharedCommunity({ id, afterId }: Readonly<Fields>): string | undefined {
  const files = getCollection(COLLECTIONS_NAMES.FILES);
  // Files of communities "a" and "b" give undefined. So do two unknown ids, since undefined equals
  // undefined and is then returned as it is.
  const [one, other] = [id, afterId].map((_id) => files.findOne({ _id })?.communityId);
  return one === other ? one : undefined;
}

/** Puts a file right after another one. Answers whether it has moved. */
const move = new ValidatedMethod<DocumentOf<typeof argumentSchema>, boolean>({
  name: "files#move",
  schema: argumentSchema,
  isCleaned: true,
  authorizable: { extractors: { getCommunityId: sharedCommunity } },
  mixins: [handlingFiles, scoped],
  // There are no `ids` here, so handlingFiles has checked the delete right for `id`, the file that
  // moves.
  run: ({ id, afterId }) => collectionHere(COLLECTIONS_NAMES.FILES).move(id, afterId),
});

export default move;

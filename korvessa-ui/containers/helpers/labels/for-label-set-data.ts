/*
 * Makes a container for labels that may live in any collection, which the caller names together
 * with its publication. On each run it subscribes by the set's id and reads the labels with that
 * labelSetId from the local collection.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import type { CollectionName } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = CommunityProps & Readonly<{ labelSet?: Readonly<{ _id: string }> | null | undefined }>;
/**
 * The literal collection name decides the record type of the labels that the view receives.
 */
type Options<Name> = Readonly<{ publicationName: string; collection: Name }>;

/** Brings the labels of a set from the collection that holds them. */
export default function labelsForLabelSet<const Name extends CollectionName>(
  options: Options<Name>,
): () => Composer<Readonly<{ labels?: RecordIn<Name>[] }>, Needed>;
export default function labelsForLabelSet({ publicationName, collection }: Options<CollectionName>) {
  // Checked while the container is being set up, so a missing name fails there and not at the
  // first draw.
  if (!collection) throw new Error("collection cannot be null");
  return () =>
    composeWithTracker(
      ({ labelSet, communityId }: Needed, onData: OnData<object>) => {
        // Without a set the view is drawn with no labels property, and nothing is subscribed to.
        if (!labelSet) return onData(null, {});
        const labelSetId = labelSet._id;
        subscribe(publicationName, { labelSetId, communityId });
        // The local collection can hold labels of other sets too, so the query narrows them again.
        onData(null, { labels: getCollection(collection).find({ labelSetId }).fetch() });
      },
      { propsToWatch: "labelSet" },
      { composerName: `${collection}ForLabelSetData` },
    );
}

/*
 * Subscribes to the labels of one set and hands the view what the local collection holds of them.
 * The same terms go to the subscription and to the local query, so both ask the same question.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = CommunityProps &
  Readonly<{ labelSetId?: string | null | undefined; sortBy?: readonly Sort[] | undefined }>;

type Added = Readonly<{ labels?: RecordIn<"labels">[] }>;

/** Brings the labels of a set, the most used first. */
export const labelsByLabelSetId = () => () =>
  composeWithTracker(
    ({ labelSetId, communityId, sortBy }: Needed, onData: OnData<Added>) => {
      // Without a set or a community the view is still drawn, but with no labels property, which
      // differs from the empty list of a set without labels.
      if (!labelSetId || !communityId) return onData(null, {});
      // sortBy is left out when absent and copied when given, since the property is a readonly
      // array.
      const terms = { labelSetId, communityId, ...(sortBy && { sortBy: [...sortBy] }) };
      subscribe("labels/labels#byLabelSetId", terms);
      // Loading is not waited for, so the list may be empty or partial at first.
      onData(null, { labels: getCollection(COLLECTIONS_NAMES.LABELS).findBy("labelSetId", terms).fetch() });
    },
    { propsToWatch: ["labelSetId", "sortBy"] },
    { composerName: "LabelsByLabelSetId" },
  );

export default labelsByLabelSetId;

/*
 * Composes two steps that feed a select of labels. The first reads the form's present value under
 * `name`; the second turns it into ids and looks up the chosen, popular and suggested labels. The
 * order matters, because the second step takes `currentLabels` from the first.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { existingLabelIds } from "korvessa-ui/components/forms/helpers/labels/from-form-values";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useFormValue } from "korvessa-ui/hooks/use-form-value";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { POPULAR_LABELS_LIMIT } from "korvessa-utilities/constants/label-sets";

type Label = RecordIn<"labels">;

type Needed = Readonly<{
  communityId: string;
  labelSetId: string;
  suggestedLabelsIds?: readonly string[] | undefined;
  currentLabels: unknown;
}>;

type Added = Readonly<{
  currentLabelsValue: unknown;
  existingLabelsIds: string[];
  existingLabels: Label[];
  popularLabels: Label[];
  suggestedLabels: Label[];
}>;

/** Brings a form's select of labels those that are chosen and those to offer, as far as the browser has them. */
const labelSetData = () =>
  compose(
    adds("withCurrentLabels", ({ name }: Readonly<{ name: string }>) => ({
      currentLabels: useFormValue(name),
    })),
    composeWithTracker(
      (props: Needed, onData: OnData<Added>) => {
        const { communityId, labelSetId, suggestedLabelsIds = [], currentLabels } = props;
        const labels = getCollection(COLLECTIONS_NAMES.LABELS);
        // Ids that the browser has no label for are passed over, so the result can be shorter than
        // the list of ids, and an empty list finds nothing.
        const find = (ids: readonly string[]) => labels.find({ _id: { $in: ids } }).fetch();
        // An untouched field may hold null or undefined; an empty object takes its place.
        const existingLabelsIds = existingLabelIds(Object(currentLabels ?? {}));
        // Suggested labels are named for exclusion so that the popular ones do not repeat them:
        // with a and b suggested, neither should be offered a second time.
        const terms = { communityId, labelSetId, excludeIds: [...suggestedLabelsIds] };
        // Handed over at once, without waiting for anything to load. `existingLabelsIds` may
        // therefore name more labels than `existingLabels` holds.
        onData(null, {
          currentLabelsValue: currentLabels,
          existingLabelsIds,
          existingLabels: find(existingLabelsIds),
          popularLabels: labels.findBy("labelSetId", terms, { limit: POPULAR_LABELS_LIMIT }).fetch(),
          suggestedLabels: find(suggestedLabelsIds),
        });
      },
      { propsToWatch: ["suggestedLabelsIds", "labelSetId", "currentLabels"] },
      { composerName: "labelSetDataTracker" },
    ),
  );

export default labelSetData;

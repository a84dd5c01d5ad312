import labelsForProfile from "korvessa-ui/containers/helpers/labels/for-profile-data";
import { Label } from "korvessa-ui/components/shared/labels/label";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Props = Readonly<{ ribbonLabels?: readonly RecordIn<"labels">[] | undefined }>;

/** The labels by which a person is recognised, like the ribbons on a badge. */
export const RibbonList = ({ ribbonLabels = [] }: Props) =>
  ribbonLabels.length > 0 ? (
    <span className="ribbons">
      {ribbonLabels.map(({ _id, name, color }) => (
        <Label key={_id} className="ribbon" name={name} color={color} filled />
      ))}
    </span>
  ) : null;

type Given = Readonly<{ skipLabelsSubscription?: boolean | undefined }>;

/** Which labels are ribbons is said by the fields of people. Pages about something else have them only by chance. */
const withFields = adds("withFields", ({ skipLabelsSubscription = false }: Given) => {
  useTracker(() => {
    if (skipLabelsSubscription) return;
    subscribe("profiles/attributes#byCollectionName", { collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES });
  }, [skipLabelsSubscription]);
  return {};
});

export const Ribbons = compose(withFields, labelsForProfile()())(RibbonList);

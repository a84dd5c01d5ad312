import labelsForProfile from "korvessa-ui/containers/helpers/labels/for-profile-data";
import { Label } from "korvessa-ui/components/shared/labels/label";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";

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

export const Ribbons = labelsForProfile()()(RibbonList);

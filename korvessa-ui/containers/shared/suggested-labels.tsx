import { Label } from "korvessa-ui/components/shared/labels/label";
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { clsx } from "korvessa-vendor/clsx";

type Props = Readonly<{
  title?: string | undefined;
  labels?: readonly Pick<RecordIn<"labels">, "_id" | "name">[] | undefined;
  /** Those that are chosen. */
  existingLabelsIds?: readonly string[] | undefined;
  onClickItem: (labelId: string) => void;
}>;

/** Labels to choose with one click. */
const SuggestedLabels = ({
  title = "Suggested",
  labels = [],
  existingLabelsIds = [],
  onClickItem,
}: Props) => (
  <ul className="label-set m-inline">
    <li className="label-set_description">{title}:</li>
    {labels.map(({ _id, name }) => {
      const isChosen = existingLabelsIds.includes(_id);
      return (
        <li key={_id} className={clsx("label-set_item", isChosen && "m-selected")}>
          <span {...BUTTON_ROLE} aria-pressed={isChosen} onClick={() => onClickItem(_id)}>
            <Label name={name} filled={false} />
          </span>
        </li>
      );
    })}
  </ul>
);

export default SuggestedLabels;

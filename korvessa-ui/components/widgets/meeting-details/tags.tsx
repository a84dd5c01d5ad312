/*
 * Draws the given labels as linked tags, in the order in which they arrive. Whether a tag is
 * filled is looked up by the label's set and not by the label, so all labels of one set look alike
 * in this.
 */
import { Label } from "korvessa-ui/components/shared/labels/label";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { DETAIL_LIST_MAPPING, getUrl, TYPES } from "korvessa-utilities/constants/system-pages";

type Props = Readonly<{
  labels: readonly Pick<RecordIn<"labels">, "_id" | "name" | "color" | "labelSetId">[];
  /**
   * A set without an entry gives undefined and no error, so Label then gets no explicit choice
   * between filled and not.
   */
  attributesByLabelSetId: Readonly<
    Record<string, Readonly<{ isLabelFilled?: boolean | undefined }> | undefined>
  >;
  styleName: StyleName;
}>;

/** The session's labels. Each leads to all sessions that carry it. */
export const Tags = ({ labels, attributesByLabelSetId, styleName }: Props) => (
  <div {...styleName("attributeMeetingTags")}>
    {labels.map(({ _id, name, color, labelSetId }) => (
      <Label
        key={_id}
        className="label"
        labelId={_id}
        name={name}
        color={color}
        fieldKey={labelSetId}
        filled={attributesByLabelSetId[labelSetId ?? ""]?.isLabelFilled}
        linkToSearch
        linkToSearchBaseUrl={getUrl(DETAIL_LIST_MAPPING[TYPES.MEETING_DETAILS])}
      />
    ))}
  </div>
);

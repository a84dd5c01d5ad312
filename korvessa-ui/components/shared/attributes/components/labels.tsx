/*
 * Draws the label records of a field as a list of chips that link to a search. Whatever in the
 * value is not a label record is dropped first, and the collection of the attribute decides which
 * list the links lead to.
 */
import { DisplayBlock } from "korvessa-ui/components/shared/attributes/components/display";
import type { DisplayProps } from "korvessa-ui/components/shared/attributes/components/display";
import { Label } from "korvessa-ui/components/shared/labels/label";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { DETAIL_LIST_MAPPING, getUrl, TYPES } from "korvessa-utilities/constants/system-pages";

type LabelRecord = RecordIn<"labels">;

/**
 * Recognised by getLabelSet, which the list calls later, so bare ids are left out. The checks
 * before it matter: "in" throws on null and on plain texts.
 */
const isLabel = (value: unknown): value is LabelRecord =>
  typeof value === "object" && value !== null && "getLabelSet" in value;

/** Labels that lead to all records that carry them. */
export const Labels = ({ value, attribute, baseUrl, filled, isMobile, ...rest }: DisplayProps) => {
  const labels = Array.isArray(value) ? value.filter(isLabel) : [];
  // For meetings the caller's baseUrl is ignored.
  const list =
    attribute?.collectionName === COLLECTIONS_NAMES.MEETINGS
      ? getUrl(DETAIL_LIST_MAPPING[TYPES.MEETING_DETAILS])
      : baseUrl;
  return (
    <DisplayBlock {...rest} kind="widget-attribute_labels">
      <ul className="list">
        {labels.map((label) => (
          <li key={label._id} className="item">
            <Label
              className="label link"
              labelId={label._id}
              name={label.name}
              color={label.color}
              fieldKey={label.getLabelSet()?.key}
              linkToSearch
              linkToSearchBaseUrl={list}
              filled={filled}
              isMobile={isMobile}
            />
          </li>
        ))}
      </ul>
    </DisplayBlock>
  );
};

export default Labels;

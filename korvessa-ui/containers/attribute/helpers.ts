import type { Props, RecordIn } from "korvessa-ui/containers/helpers/container";
import { memberOf, textsIn } from "korvessa-utilities/common/operation";
import { ATTRIBUTE_TYPE_STRING } from "korvessa-utilities/constants/attribute-types";
import { omit, sortBy } from "korvessa-vendor/lodash";

type Attribute = RecordIn<"profiles-attributes">;

/** An attribute as it is shown; in a preview one that no community has. */
export type ShownAttribute = Readonly<Partial<Attribute> & Pick<Attribute, "isLabel">>;

/** An attribute with the record that has a value for it. */
export type AttributeEntry = Readonly<{
  attributeOwner?: unknown;
  attribute?: ShownAttribute;
  attributeValue?: unknown;
}>;

type Given = Props & Readonly<{ attribute?: Attribute | undefined; labels?: readonly RecordIn<"labels">[] }>;

const SOURCES = ["attribute", "labelSet", "labels", "profile", "meeting"];

function findValue(owner: unknown, { attribute, labels = [] }: Given): unknown {
  if (!attribute?.isLabel()) return memberOf(owner, attribute?.name ?? "");
  const ids = textsIn(memberOf(owner, "labelsIds"));
  const chosen = labels.filter(
    ({ _id, labelSetId }) => labelSetId === attribute.labelSetId && ids.includes(_id),
  );
  return sortBy(chosen, ({ _id }) => ids.indexOf(_id));
}

/** Makes of an attribute and a record what a view shows of them; of a record that is missing, nothing. */
export const attributeDataTransform =
  ({ attributeOwnerProp = "profile" }: Readonly<{ attributeOwnerProp?: string | undefined }> = {}) =>
  (props: Given): AttributeEntry & Props => {
    const { attribute } = props;
    const rest = omit(props, SOURCES);
    if (!attribute) return rest;
    const attributeOwner = props[attributeOwnerProp];
    if (!attributeOwner) return {};
    return { ...rest, attributeOwner, attribute, attributeValue: findValue(attributeOwner, props) };
  };

/** Makes up an attribute for the preview of a page. */
export const attributePreviewDataTransform =
  ({ label = "Attribute Name", attributeValue = "Attribute value here" } = {}) =>
  <Given extends object>(props: Given): Given & AttributeEntry => ({
    ...props,
    attribute: { type: ATTRIBUTE_TYPE_STRING, name: "attributeName", label, isLabel: () => false },
    attributeValue,
  });

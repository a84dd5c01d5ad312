/*
 * Finds the attribute whose id the widget's configuration holds, turns it with the meeting's value
 * into an entry and draws that. Nothing is drawn where no attribute has that id or the value is
 * blank.
 */
import { Attribute } from "korvessa-ui/components/attribute/attribute";
import { useInnerStyleName } from "korvessa-ui/components/widgets/meeting-details/use-inner-style-name";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { attributeDataTransform } from "korvessa-ui/containers/attribute/helpers";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { AttributesWithLabels } from "korvessa-ui/containers/helpers/profiles/attributes/attributes-labels-labelsets-by-collection-name";
import { textOf } from "korvessa-utilities/common/operation";
import { isNil } from "korvessa-vendor/lodash";

type Props = Pick<AttributesWithLabels, "attributes" | "labels"> &
  Readonly<{ meeting: RecordIn<"meetings">; widgetConfig?: object | undefined; styleName: StyleName }>;

/**
 * Zero and false are not blank, so they are shown; an empty list is blank.
 */
const isBlank = (value: unknown): boolean =>
  isNil(value) || value === "" || (Array.isArray(value) && value.length === 0);

/** What the session holds in the field that administrators have chosen for its page. */
export function ChosenAttribute({ attributes, labels, meeting, widgetConfig, styleName }: Props) {
  // Called before the early returns below, so that the hook runs on each render.
  const innerStyleName = useInnerStyleName(styleName, "attribute");
  // The configuration is typed as a bare object, so the id is read by its name through textOf.
  const id = textOf(widgetConfig, "attributeId");
  const attribute = attributes.find(({ _id }) => _id === id);
  if (!attribute) return null;
  const entry = attributeDataTransform({ attributeOwnerProp: "meeting" })({ attribute, labels, meeting });
  if (isBlank(entry.attributeValue)) return null;
  return <Attribute {...entry} meeting={meeting} styleName={innerStyleName} tagName="div" displayTitle />;
}

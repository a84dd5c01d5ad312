/*
 * Chooses which of the given attributes to show for a meeting, then draws those that hold a value.
 * findChosen makes the choice from the widget's configuration, the meeting's privacy and the
 * stored widget configurations. The component turns what was chosen into entries, in the order of
 * the given attributes, and skips the blank ones.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { Attribute } from "korvessa-ui/components/attribute/attribute";
import { useInnerStyleName } from "korvessa-ui/components/widgets/meeting-details/use-inner-style-name";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { attributeDataTransform } from "korvessa-ui/containers/attribute/helpers";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { AttributesWithLabels } from "korvessa-ui/containers/helpers/profiles/attributes/attributes-labels-labelsets-by-collection-name";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isNil } from "korvessa-vendor/lodash";

type Props = Pick<AttributesWithLabels, "attributes" | "labels"> &
  Readonly<{
    meeting: RecordIn<"meetings">;
    widgetConfig?: Pick<WidgetConfigOf<"MeetingDetails">, "attributeId"> | undefined;
    styleName: StyleName;
  }>;

/**
 * Zero and false count as values and are shown; an empty text or list is not.
 */
const isBlank = (value: unknown): boolean =>
  isNil(value) || value === "" || (Array.isArray(value) && value.length === 0);

/** The page shows these by itself. */
const SHOWN_ELSEWHERE: ReadonlySet<unknown> = new Set(["name", "description"]);

/**
 * The field that administrators have chosen for the page. Where they have chosen none, a private meeting shows all that
 * its invitation asks for, but for what has a widget of its own.
 */
function findChosen({ attributes, meeting, widgetConfig }: Omit<Props, "labels" | "styleName">) {
  const id = widgetConfig?.attributeId;
  // Without an id, and for a meeting that is not private, no attribute matches, so the list is
  // empty. An empty id counts as none, so a private meeting then goes on to the fields of its
  // invitation.
  if (id || !meeting.isPrivate) return attributes.filter(({ _id }) => _id === id);
  const { communityId } = meeting;
  const widgets = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS);
  // The lookup asks for the community and the attribute, not for this page: a configuration
  // elsewhere in the community that names the field is enough to leave it out. Fields with a label
  // set are left out as well.
  return attributes.filter(
    ({ _id: attributeId, name, isEditable, isUsedForPrivateItems, labelSetId }) =>
      isEditable &&
      isUsedForPrivateItems &&
      !labelSetId &&
      !SHOWN_ELSEWHERE.has(name) &&
      !widgets.findOne({ communityId, attributeId }),
  );
}

/** What the session holds in the fields that its page shows. */
export function ChosenAttributes({ labels, styleName, ...place }: Props) {
  const { attributes, meeting, widgetConfig } = place;
  const innerStyleName = useInnerStyleName(styleName, "attribute");
  // The rest object place is new on each render, so its members stand as dependencies in its
  // stead. findChosen also reads stored widget configurations, hence the tracker.
  const chosen = useTracker(() => findChosen(place), [attributes, meeting, widgetConfig]);
  return chosen.map((attribute) => {
    // The blank check below looks at the transformed value, which is the one that would be drawn.
    const entry = attributeDataTransform({ attributeOwnerProp: "meeting" })({ attribute, labels, meeting });
    if (isBlank(entry.attributeValue)) return null;
    return (
      <Attribute
        key={attribute._id}
        {...entry}
        meeting={meeting}
        styleName={innerStyleName}
        tagName="div"
        displayTitle
      />
    );
  });
}

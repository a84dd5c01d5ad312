import { formValueName } from "korvessa-ui/components/forms/helpers/labels";
import { checkKey } from "korvessa-ui/components/shared/attributes/answer-checks";
import type { AttributeFieldProps } from "korvessa-ui/components/shared/attributes/fields/field-props";
import { getField } from "korvessa-ui/components/shared/attributes/get-field";
import type { CustomFields } from "korvessa-ui/components/shared/attributes/get-field";
import { Icon } from "korvessa-ui/components/shared/icon";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { WidgetConfig } from "korvessa-utilities/common/style-setting";
import { textOf } from "korvessa-utilities/common/operation";
import {
  ATTRIBUTE_TYPE_RICH_TEXT,
  ATTRIBUTE_TYPE_STRING,
} from "korvessa-utilities/constants/attribute-types";
import WIDGETS from "korvessa-utilities/constants/widgets";
import { groupBy } from "korvessa-vendor/lodash";
import { createElement, Fragment } from "korvessa-vendor/react";

type Attribute = Readonly<Partial<RecordIn<"profiles-attributes">>>;

type Common = Pick<AttributeFieldProps, "change" | "isAdmin" | "hideColorSelection">;

type Props = Common &
  Readonly<{
    attributes?: readonly Attribute[] | undefined;
    /** Where the form keeps the values; an empty text for the form's own top level. */
    formPrefix?: string | undefined;
    /** Fields for a type, or for the place of one attribute in the form, instead of the usual ones. */
    customFields?: CustomFields | undefined;
    fieldClassName?: string | undefined;
    /** Of each group. */
    className?: string | undefined;
    /** Names the group also when there is only one. */
    alwaysShowGroup?: boolean | undefined;
    showGroupLabel?: boolean | undefined;
    labelClassName?: string | undefined;
    /** The labels stand in the controls instead of above them. */
    showPlaceholder?: boolean | undefined;
    autoFocus?: boolean | undefined;
    /** Checks, by the attributes' names; labels without one have theirs under their label set. */
    validations?: Readonly<Record<string, AttributeFieldProps["validate"]>> | undefined;
    /** The widgets of the page that shows the values. */
    widgetConfigs?: readonly WidgetConfig[] | undefined;
  }>;

/** The widget in which the attribute is read: its own, else the one that shows them all. */
const findWidget = (
  { _id, type }: Attribute,
  widgets: Props["widgetConfigs"] = [],
): WidgetConfig | undefined =>
  (type === ATTRIBUTE_TYPE_RICH_TEXT && widgets.find((widget) => textOf(widget, "attributeId") === _id)) ||
  widgets.find((widget) => widget.widgetType === WIDGETS.ATTRIBUTES_GROUP);

type OneProps = Omit<Props, "attributes"> & Readonly<{ attribute: Attribute }>;

function AttributeField({ attribute, ...props }: OneProps) {
  const { formPrefix = "profile", customFields, fieldClassName = "inline", showPlaceholder = false } = props;
  const { validations = {}, widgetConfigs, autoFocus, change, isAdmin, hideColorSelection } = props;
  const { _id, type = ATTRIBUTE_TYPE_STRING, name: attributeName = "", label, labelSetId } = attribute;
  const { allowMultiple, isEditable, ratingIconType = "fa-star", ratingIconSize = "" } = attribute;
  const name = formValueName({ type, name: attributeName, labelSetId, formPrefix });
  const Control = getField({ name, type, customFields });
  if (!Control) return <span> empty </span>;
  const offersLabels = Boolean(isEditable && allowMultiple);
  return createElement(Control, {
    ...{ name, labelSetId, allowMultiple, change, isAdmin, hideColorSelection },
    attributeId: _id,
    className: fieldClassName,
    isEnabledForCustomLabels: attribute.isEnabledForCustomLabels,
    suggestedLabelsIds: attribute.suggestedLabelsIds,
    optional: attribute.optional,
    helpText: attribute.helpText,
    widgetConfig: findWidget(attribute, widgetConfigs),
    label: showPlaceholder ? "" : label,
    showPopularLabels: offersLabels,
    showSuggestedLabels: offersLabels,
    validate: validations[checkKey(attribute)],
    field: {
      allowMultiple,
      autoFocus,
      placeholder: showPlaceholder ? label : "",
      allowHalf: attribute.ratingAllowHalfValue,
      count: attribute.ratingCount,
      character: <Icon name={`far ${ratingIconType} ${ratingIconSize}`} />,
    },
  });
}

/** What a community asks of its people, organisations or meetings, as the fields of a form. Some it keeps for itself. */
export const AttributeFields = withElementQueries()(({
  attributes = [],
  className,
  alwaysShowGroup = false,
  autoFocus = false,
  ...rest
}: Props) => {
  const { showGroupLabel = false, labelClassName } = rest;
  const shown = attributes.filter(({ hideFromAppForms }) => !hideFromAppForms);
  const groups = Object.entries(groupBy(shown, ({ group }) => group ?? ""));
  const first = groups[0]?.[1][0];
  return groups.map(([group, members]) => (
    <div key={group} className={className}>
      {group && (groups.length > 1 || alwaysShowGroup) && <legend>{group}</legend>}
      {group && showGroupLabel && <span className={labelClassName}>{group}</span>}
      {members.map((attribute) => (
        <Fragment key={attribute._id ?? attribute.name}>
          <AttributeField {...rest} attribute={attribute} autoFocus={autoFocus && attribute === first} />
        </Fragment>
      ))}
    </div>
  ));
});

export default AttributeFields;

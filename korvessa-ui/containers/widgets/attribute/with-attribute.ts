import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { withDataByContext } from "korvessa-ui/composers/with-data-by-context";
import {
  attributeDataTransform,
  attributePreviewDataTransform,
} from "korvessa-ui/containers/attribute/helpers";
import type { AttributeEntry } from "korvessa-ui/containers/attribute/helpers";
import type { CommunityProps, Props, RecordIn } from "korvessa-ui/containers/helpers/container";
import { labelsByLabelSetId } from "korvessa-ui/containers/helpers/labels/by-label-set-id-data";
import labelSetById from "korvessa-ui/containers/helpers/labels/label-sets/by-id-data";
import attributeById from "korvessa-ui/containers/helpers/profiles/attributes/by-id-data";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { branch, mapProps } from "korvessa-vendor/composers";

type Configured = Readonly<{ widgetConfig?: WidgetConfigOf<"Attribute"> | undefined }>;

const idIn = ({ widgetConfig }: Configured): string | undefined => widgetConfig?.attributeId;

/** The labels from which an attribute chooses. */
const withChoices = compose(
  adds("withLabelSetId", ({ attribute }: Readonly<{ attribute?: RecordIn<"profiles-attributes"> }>) => ({
    labelSetId: attribute?.labelSetId,
  })),
  labelSetById(),
  labelsByLabelSetId()(),
);

const preview = adds("withPreviewAttribute", (props: Props): AttributeEntry => {
  const { attribute, attributeValue } = attributePreviewDataTransform()(props);
  return { attribute, attributeValue };
});

type Owner<Needed extends object> = Readonly<{
  /** Brings the record that the page is about. */
  owner: Composer<object, Needed>;
  attributeOwnerProp: "profile" | "meeting";
}>;

/**
 * Brings the attribute that a widget is set to show, with what the page's own record holds in it; a made up one to the
 * preview of a page that shows no record.
 */
export function withAttribute<Needed extends object>(
  owner: Owner<Needed>,
): Composer<AttributeEntry, CommunityProps & Configured & Needed>;
export function withAttribute({ owner, attributeOwnerProp }: Owner<object>): Composer<object> {
  const data = compose(
    owner,
    branch(
      (props: Configured) => idIn(props) !== undefined,
      attributeById({ idPropFilter: idIn, propsToWatch: ["widgetConfig"] }),
    ),
    branch(
      ({ attribute }: Readonly<{ attribute?: RecordIn<"profiles-attributes"> }>) =>
        Boolean(attribute?.isLabel()),
      withChoices,
    ),
    mapProps(attributeDataTransform({ attributeOwnerProp })),
  );
  return withDataByContext(preview, data);
}

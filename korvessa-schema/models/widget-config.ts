import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { flag } from "korvessa-schema/types/optional";
import sampleData from "korvessa-schema/types/sample-data";
import timestamps from "korvessa-schema/types/timestamps";
import { hasOne } from "korvessa-schema/utils/associations";
import DEVICES from "korvessa-utilities/constants/devices";
import { valuesOf } from "korvessa-utilities/constants/table";

const name = { type: String, optional: true, max: 100 } as const;

/** What every widget of a page has: its type, its place in the page's tree, its style. */
const widgetConfigSchema = schema(
  {
    widgetType: { type: String, max: 100 },
    /** Serves as a model from which widgets are made. */
    isBlueprint: flag,
    fromBlueprint: name,
    /** The name of the widget's outer element. */
    tagName: name,
    /** Shown in the page editor. It follows the widget's content until somebody chooses a name. */
    widgetName: name,
    hasCustomWidgetName: flag,
    inClipboard: flag,
    onlyForDevice: { type: String, optional: true, allowedValues: valuesOf(DEVICES) },
    /** Of the root of a site's layouts: the widgets below it that belong to no page. */
    rootDependenciesIds: { type: Array, optional: true },
    "rootDependenciesIds.$": Id,
  },
  "everyone",
)
  .extend(hasOne("styleSetting", { optional: true }))
  .extend(hasOne("parent", { optional: true, inverse: "children" }))
  .extend(hasOne("page", { optional: true }))
  .extend(sampleData)
  .extend(timestamps)
  .extend(communityOwned());

export type WidgetConfig = DocumentOf<typeof widgetConfigSchema>;

export default widgetConfigSchema;

import pageLayoutMapSchema from "korvessa-schema/models/sites/page-layout-map";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import timestamps from "korvessa-schema/types/timestamps";
import { hasOne } from "korvessa-schema/utils/associations";
import { SITES } from "korvessa-utilities/constants/sites";

/** One of the faces of a community: its event app or its website. */
const siteSchema = schema(
  {
    type: { type: String, allowedValues: [SITES.EVENT_APP.type, SITES.WEBSITE.type] },
    /** Pages with a layout of their own; all others have the main layout. */
    pageLayouts: { type: Array, defaultValue: [] },
    "pageLayouts.$": pageLayoutMapSchema,
    isDefaultForHeroku: { type: Boolean, optional: true },
  },
  "everyone",
)
  .extend(hasOne("mainLayout", { optional: true }))
  .extend(communityOwned())
  .extend(timestamps);

export type Site = DocumentOf<typeof siteSchema>;

export default siteSchema;

import { ROUTE_PATTERN } from "korvessa-schema/models/page-route";
import { _rolesNamesSchema } from "korvessa-schema/models/rolesNames";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { flag } from "korvessa-schema/types/optional";
import sampleData from "korvessa-schema/types/sample-data";
import timestamps from "korvessa-schema/types/timestamps";
import { hasMany, hasOne } from "korvessa-schema/utils/associations";
import { virtual } from "korvessa-schema/utils/custom";
import { PAGE_MODES } from "korvessa-utilities/constants/permissions";
import { PRESET_PAGES_TYPES } from "korvessa-utilities/constants/preset-pages";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import { valuesOf } from "korvessa-utilities/constants/table";

const path = { type: String, optional: true, regEx: ROUTE_PATTERN, ...virtual() } as const;

/** A section of the main layout, and the one that stands in its place on this page. */
const customLayoutSection = schema({
  mainLayoutSectionId: { ...Id, optional: true },
  customLayoutSectionId: { ...Id, optional: true },
});

/** One screen of a community's site or app. Its content is a tree of widget configurations. */
const pageSchema = schema(
  {
    name: String,
    /** Where a new page is reached: its page route is made from it. */
    route: path,
    /** The path before an edit. */
    prevRoute: path,
    /** What the system uses the page for; pages without it belong to the administrators. */
    systemPageType: { type: String, optional: true, allowedValues: valuesOf(TYPES) },
    presetPageType: { type: String, optional: true, allowedValues: valuesOf(PRESET_PAGES_TYPES) },
    /** Parts of the layout that the page goes without. */
    skipShowWidgetTypes: { type: Array, optional: true },
    "skipShowWidgetTypes.$": String,
    _addNavLinks: { ...flag, ...virtual() },
    isHideAdminNav: flag,
    customSectionClassName: { type: String, optional: true },
    /** Who may see the page. */
    _mode: {
      type: String,
      optional: true,
      allowedValues: valuesOf(PAGE_MODES),
      defaultValue: PAGE_MODES.DEFAULT,
    },
    listWidgetId: { ...Id, optional: true },
    ..._rolesNamesSchema,
    surveysIds: { type: Array, optional: true },
    "surveysIds.$": Id,
    customLayoutSections: { type: Array, optional: true },
    "customLayoutSections.$": customLayoutSection,
    /** What a static page shows instead of its widgets. */
    html: { type: String, optional: true, defaultValue: "" },
    switchDelay: { type: Number, defaultValue: 1500 },
    useStaticPage: { type: Boolean, defaultValue: false },
  },
  "everyone",
)
  .extend(hasMany("roles", { optional: true }))
  .extend(hasOne("site", { optional: true }))
  .extend(hasOne("content", { optional: true }))
  .extend(sampleData)
  .extend(timestamps)
  .extend(communityOwned());

export type Page = DocumentOf<typeof pageSchema>;

export default pageSchema;

import layoutSchema from "korvessa-schema/models/widget-configs/layout/layout";
import { hasOne } from "korvessa-schema/utils/associations";

/** The root of all layouts that a site has for its pages. */
const layoutsSchema = layoutSchema.extend(hasOne("site", { optional: true }));

export default layoutsSchema;

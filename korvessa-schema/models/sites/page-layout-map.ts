import { Id, schema } from "korvessa-platform/schema/schema";

/** The layout that a site gives to one page. */
const pageLayoutMapSchema = schema({ pageId: Id, layoutId: Id });

export default pageLayoutMapSchema;

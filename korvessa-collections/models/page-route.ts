import { recordOf } from "korvessa-collections/models/record";
import pageRouteSchema from "korvessa-schema/models/page-route";

/** An address under which a page is found. */
export default class PageRoute extends recordOf(pageRouteSchema) {}

import { recordOf } from "korvessa-collections/models/record";
import siteSchema from "korvessa-schema/models/sites/site";

/** The event app or the website of a community. */
export default class Site extends recordOf(siteSchema) {}

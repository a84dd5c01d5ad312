import { collectedRecordOf } from "korvessa-collections/models/record";
import navLinkSchema from "korvessa-schema/models/nav-links/nav-link";

/** A link of a menu. */
export default class NavLink extends collectedRecordOf(navLinkSchema) {}

import { selfNamed } from "./table";

/** What becomes of an associated record when its owner is removed: it goes too, or it stays. */
export const ASSOCIATION_OPTION = selfNamed("CASCADE", "NO_ACTION");

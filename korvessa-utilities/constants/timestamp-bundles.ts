import { selfNamed } from "./table";

/** What is fetched together and so shares one time of last change. */
export const TIMESTAMP_BUNDLES = selfNamed("INITIAL_DATA", "SSR_STYLE");

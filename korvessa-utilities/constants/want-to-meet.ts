import { selfNamed } from "./table";

/** Who asks, and who is asked, in a want-to-meet request. */
export const WANT_TO_MEET_TYPE = selfNamed("PERSON", "ORGANIZATION");

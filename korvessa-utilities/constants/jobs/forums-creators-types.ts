import { selfNamed } from "../table";

/** For what a job creates forums. */
export const FORUMS_CREATORS_TYPES = selfNamed("FORUMS_CREATORS", "ORGANIZATIONS", "MEETINGS");

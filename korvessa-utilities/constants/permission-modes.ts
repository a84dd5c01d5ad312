import { selfNamed, type ValueOf } from "./table";

/** How open a community is; the mode chooses its default permissions. */
export const PERMISSIONS_MODES = selfNamed("PRIVATE", "PUBLIC", "SEMI_PRIVATE");
export type PermissionsMode = ValueOf<typeof PERMISSIONS_MODES>;

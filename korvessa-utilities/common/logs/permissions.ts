/*
 * Binds the debug writer to the `permissions` channel and its prefix.
 */
import { debugTo } from "./helpers";

export const logPermissions = debugTo("permissions", "[permissions]");

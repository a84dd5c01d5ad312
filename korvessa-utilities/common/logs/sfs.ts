/*
 * Binds the debug writer to the `sfs` channel and its prefix.
 */
import { debugTo } from "./helpers";

export const logSfs = debugTo("sfs", "[sfs]");

/*
 * Binds the debug writer to the `preview` channel and its prefix.
 */
import { debugTo } from "./helpers";

export const logPreview = debugTo("preview", "[preview]");

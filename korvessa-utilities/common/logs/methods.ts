/*
 * Binds the debug writer to the `methods` channel and its prefix.
 */
import { debugTo } from "./helpers";

export const logMethods = debugTo("methods", "[methods]");

/*
 * The channel is `objectCreation`, while its lines begin with `[object creation]`.
 */
import { debugTo } from "./helpers";

export const logObjectCreation = debugTo("objectCreation", "[object creation]");

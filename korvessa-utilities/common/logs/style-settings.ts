/*
 * Channel and prefix share one spelling here, `styleSettings`, without a space.
 */
import { debugTo } from "./helpers";

export const logStyleSettings = debugTo("styleSettings", "[styleSettings]");

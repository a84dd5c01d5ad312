/*
 * The channel is `zoomApi`, while its lines begin with `[zoom api]`.
 */
import { debugTo } from "./helpers";

export const logZoomApi = debugTo("zoomApi", "[zoom api]");

/*
 * The channel is `zemloAutoRecord`, while its lines begin with `[ZEMLO AUTO RECORD]`.
 */
import { debugTo } from "./helpers";

export const logZemloAutoRecord = debugTo("zemloAutoRecord", "[ZEMLO AUTO RECORD]");

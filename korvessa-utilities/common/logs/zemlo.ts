/*
 * The channel is lower-case `zemlo`, although the export writes it in capitals.
 */
import { debugTo } from "./helpers";

export const logZEMLO = debugTo("zemlo", "[zemlo]");

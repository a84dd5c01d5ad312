/*
 * Binds the debug writer to the `communication` channel and its prefix.
 */
import { debugTo } from "./helpers";

export const logCommunication = debugTo("communication", "[communication]");

/*
 * Binds the `synchronization` channel; the export's name ends in `Log` here.
 */
import { debugTo } from "./helpers";

export const synchronizationLog = debugTo("synchronization", "[synchronization]");

/*
 * Passes on the logging operations and, in the browser only, hands captureConsole to startup.
 */
import { isClient } from "korvessa-platform/environment";
import { startup } from "korvessa-platform/startup";
import { captureConsole } from "./capture";

export { Logger } from "./logger";
export { addLogTarget, recentRecords } from "./records";
export type { LogRecord } from "./records";

if (isClient) startup(captureConsole);

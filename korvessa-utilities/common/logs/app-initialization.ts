/*
 * Start-up lines go to channel `appInitilization`; settings must use that spelling.
 */
import { debugTo } from "./helpers";

export const logAppInitialization = debugTo("appInitilization", "[appInitilization]");

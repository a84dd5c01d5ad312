import { Logger } from "korvessa-logs/index";
import { isClient } from "korvessa-platform/environment";
import { setting } from "korvessa-platform/settings";

type Subject = { communityId?: string | undefined; docId?: string | undefined; collectionName: string };

/**
 * Measures the hooks of one document operation: each call of the returned function ends a lap, and laps
 * longer than the server setting `hooksTimerDebugger.threshold` are logged.
 */
export function createTimeDebugger({
  communityId,
  docId,
  collectionName,
}: Subject): (hookName: string) => void {
  if (isClient || setting("hooksTimerDebugger.isEnabled") !== true) return () => undefined;
  const threshold = setting("hooksTimerDebugger.threshold");
  let last = Date.now();
  return (hookName) => {
    const timeSpent = Date.now() - last;
    if (typeof threshold === "number" && timeSpent > threshold) {
      const { stack } = new Error(hookName);
      Logger.info(`[time-debugger] spent ${timeSpent}ms on ${hookName}`, {
        timeSpent,
        hookName,
        stack,
        communityId,
        docId,
        collectionName,
      });
    }
    last = Date.now();
  };
}

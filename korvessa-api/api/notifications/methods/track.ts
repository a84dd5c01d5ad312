import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import { sendEventToAnalytics } from "korvessa-utilities/common/google-analytics";
import { isAndroid, isIOS } from "korvessa-utilities/common/native";

/** Counts what people do with their notifications, once: in the browser. */
export function track({ isSimulation, communityId }: MethodInvocation, action: string): void {
  if (isSimulation) sendEventToAnalytics(action, { communityId, isIos: isIOS(), isAndroid: isAndroid() });
}

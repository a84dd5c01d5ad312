import { setTimeout as pause } from "node:timers/promises";
import type { Browser } from "playwright-core";
import type { Visit } from "imports/startup/client/testing/first-visit";
import { isFields } from "korvessa-platform/ejson";

const OFTEN = 20;

const fieldOf = (value: unknown, name: string): unknown => (isFields(value) ? value[name] : undefined);

/**
 * The work of a page's own thread, in seconds, until somebody who has never been there sees its live data. Nobody looks
 * into the page but by the commands below: playwright follows each line of the console, each error and each request
 * back into the code, for which the browser reads whole scripts again, and that is a quarter of a first page's work.
 */
export async function measureWork(browser: Browser, address: string, visit: Visit): Promise<number> {
  const tools = await browser.newBrowserCDPSession();
  const { browserContextId } = await tools.send("Target.createBrowserContext");
  const { targetId } = await tools.send("Target.createTarget", { url: "about:blank", browserContextId });
  const { sessionId } = await tools.send("Target.attachToTarget", { targetId, flatten: false });

  const answers = new Map<unknown, (result: unknown) => void>();
  const added = JSON.stringify(`"added","collection":"${visit.brings}"`).slice(1, -1);
  let isLive = false;
  tools.on("Target.receivedMessageFromTarget", ({ message }) => {
    const id: unknown = fieldOf(JSON.parse(message), "id");
    answers.get(id)?.(fieldOf(JSON.parse(message), "result"));
    isLive ||= message.includes("Network.webSocketFrameReceived") && message.includes(added);
  });
  const send = async (method: string, params: object = {}): Promise<unknown> => {
    const id = answers.size + 1;
    const answer = new Promise((resolve) => answers.set(id, resolve));
    await tools.send("Target.sendMessageToTarget", {
      sessionId,
      message: JSON.stringify({ id, method, params }),
    });
    return answer;
  };

  await send("Network.enable");
  await send("Network.setBypassServiceWorker", { bypass: true });
  await send("Performance.enable", { timeDomain: "threadTicks" });
  await send("Page.navigate", { url: address + visit.path });
  const expression = `(app => app?.textContent.includes(${JSON.stringify(visit.shows)}) && app.checkVisibility())(document.getElementById("app"))`;
  const isShown = async (): Promise<boolean> =>
    fieldOf(fieldOf(await send("Runtime.evaluate", { expression }), "result"), "value") === true;
  while (!isLive || !(await isShown())) await pause(OFTEN);
  const metrics = fieldOf(await send("Performance.getMetrics"), "metrics");
  await tools.send("Target.disposeBrowserContext", { browserContextId });
  await tools.detach();
  const work = Array.isArray(metrics) && metrics.find((metric) => fieldOf(metric, "name") === "TaskDuration");
  return Number(fieldOf(work, "value"));
}

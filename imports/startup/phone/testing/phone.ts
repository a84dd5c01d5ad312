import { execFileSync } from "node:child_process";
import { createServer } from "node:http";
import { once } from "node:events";
import { join } from "node:path";
import { WebFiles } from "korvessa-platform/web/files";
import { respond } from "korvessa-platform/web/respond";
import { startShell } from "korvessa-utilities/lib/cordova/testing/shell";

export type PhoneOptions = Readonly<{
  /** The event whose app it is, by its slug. */
  event: string;
  /** The installation for which the app is written: its port, the file with its settings, and its store. */
  port: number;
  settings: string;
  dataFolder: string;
  /** The app's account at the push service. */
  push: Readonly<{ appId: string; apiKey: string }>;
  /** By what name the push service knows the phone. */
  playerId: string;
}>;

/**
 * Writes the phone app as an operator does, and shows it as a phone's web view: at an address of its own, where each
 * path without a file is the app's page.
 */
export async function startPhone({ event, port, settings, dataFolder, push, playerId }: PhoneOptions) {
  const env = { ...process.env, PORT: String(port), SETTINGS: settings, DATA_DIR: dataFolder };
  const run = (program: string, words: readonly string[], input = ""): string =>
    execFileSync(process.execPath, [`dist/server/${program}.js`, ...words], { env, input, encoding: "utf8" });
  const folder = join(dataFolder, "phone");
  run("phone", [folder]);
  const appSettings = run("manage", ["phone-app", event, "-"], JSON.stringify({ pushNotifications: push }));
  const files = new WebFiles(folder);
  const shell = `(${startShell.toString()})(${appSettings}, ${JSON.stringify(playerId)})`;
  const server = createServer((request, response) => {
    const { headers, url = "/" } = request;
    const [path = "/"] = url.split("?");
    const answer = async (): Promise<void> => {
      if (path === "/cordova.js") await respond(headers, response, { type: "text/javascript", body: shell });
      else if (!(await files.serve(path, headers, response)))
        await files.serve("/index.html", headers, response);
    };
    answer().catch((error: unknown) => response.destroy(error instanceof Error ? error : undefined));
  }).listen(0, "127.0.0.1");
  await once(server, "listening");
  const address = server.address();
  return {
    address: `http://127.0.0.1:${typeof address === "object" && address ? address.port : 0}`,
    stop: () => void server.close(),
  };
}

import { execFileSync } from "node:child_process";
import { createServer } from "node:http";
import { once } from "node:events";
import { WebFiles } from "korvessa-platform/web/files";
import { respond } from "korvessa-platform/web/respond";
import { startShell } from "korvessa-utilities/lib/cordova/testing/shell";

export type PhoneOptions = Readonly<{
  /** The installation for which the app is written: its port, and the file with its settings. */
  port: number;
  settings: string;
  /** Where the app is written to. */
  folder: string;
  /** What the app is built with. */
  appSettings: Readonly<Record<string, string>>;
  /** By what name the push service knows the phone. */
  playerId: string;
}>;

/**
 * Writes the phone app as an operator does, and shows it as a phone's web view: at an address of its own, where each
 * path without a file is the app's page.
 */
export async function startPhone({ port, settings, folder, appSettings, playerId }: PhoneOptions) {
  const env = { ...process.env, PORT: String(port), SETTINGS: settings };
  execFileSync(process.execPath, ["dist/server/phone.js", folder], { env });
  const files = new WebFiles(folder);
  const shell = `(${startShell.toString()})(${JSON.stringify(appSettings)}, ${JSON.stringify(playerId)})`;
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

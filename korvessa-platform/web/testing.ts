import { fork } from "node:child_process";
import type { ChildProcess } from "node:child_process";
import { once } from "node:events";
import { chromium } from "playwright-core";
import type { Browser } from "playwright-core";

/** When a step in a page is given up. It ends what hangs: a busy machine may need long for a single click. */
const PATIENCE = 200_000;

/**
 * The browser that the test run has found. It sees this machine as a user's would see the server. Its users want nothing
 * to move: a click can miss what slides or fades in, above all on a busy machine.
 */
export async function openBrowser(): Promise<Browser> {
  const executablePath = process.env["CHROMIUM"] ?? "chromium";
  const browser = await chromium.launch({ executablePath, args: ["--no-sandbox"] });
  const newContext = browser.newContext.bind(browser);
  browser.newContext = async (options) => {
    const context = await newContext({ reducedMotion: "reduce", ...options });
    context.setDefaultTimeout(PATIENCE);
    return context;
  };
  return browser;
}

export { freePort } from "korvessa-platform/testing/free-port";

/** Each has the port after that of the one before. */
const ROLES = ["app", "admin", "api", "supervisor"] as const;

export type SiteOptions = Readonly<{
  /** The folder with both halves of a build. */
  build?: string;
  role?: (typeof ROLES)[number];
  port: number;
  dataFolder: string;
  /** The file with the settings. */
  settings?: string;
}>;

export type Site = Readonly<{ address: string; process: ChildProcess; stop(): Promise<number | null> }>;

/** Starts a site of the built app in a process of its own, as the start command does. */
export async function startSite(options: SiteOptions): Promise<Site> {
  const { build = "dist", role = "app", port, dataFolder, settings } = options;
  const child = fork(`${build}/server/main.js`, {
    execArgv: ["--enable-source-maps"],
    silent: true,
    env: {
      ...process.env,
      ROLE: role,
      PORT: String(port),
      DATA_DIR: dataFolder,
      CLIENT_DIR: `${build}/client`,
      ...(settings ? { SETTINGS: settings } : {}),
    },
  });
  // What servers log is shown with the test that fails, as all that tests write.
  for (const output of [child.stdout, child.stderr])
    output?.setEncoding("utf8").on("data", (text: string) => console.log(text.trimEnd()));
  const ended = once(child, "exit");
  const started = once(child, "message").then(() => true);
  if (!(await Promise.race([started, ended.then(() => false)]))) throw new Error("The site did not start");
  return {
    address: `http://localhost:${port + ROLES.indexOf(role)}`,
    process: child,
    async stop() {
      child.kill("SIGTERM");
      await ended;
      return child.exitCode;
    },
  };
}

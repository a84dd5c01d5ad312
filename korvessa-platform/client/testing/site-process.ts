import { fork } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { freePort } from "korvessa-platform/testing/free-port";

/** The small server as a process that can be ended hard and comes back at the same address with its data. */
export class SiteProcess {
  readonly folder = mkdtempSync(join(tmpdir(), "site-"));
  #child: ReturnType<typeof fork> | undefined;

  private constructor(readonly port: number) {}

  static async start(): Promise<SiteProcess> {
    const site = new SiteProcess(await freePort());
    await site.begin();
    return site;
  }

  get url(): string {
    return `http://127.0.0.1:${this.port}`;
  }

  async begin(): Promise<void> {
    this.#child = fork("scripts/run.mjs", ["korvessa-platform/client/testing/site.ts"], {
      env: { ...process.env, DATA_DIR: this.folder, PORT: String(this.port) },
    });
    const failed = once(this.#child, "exit").then(() =>
      Promise.reject(new Error("The server has not started")),
    );
    await Promise.race([once(this.#child, "message"), failed]);
  }

  async kill(): Promise<void> {
    const child = this.#child;
    this.#child = undefined;
    if (!child) return;
    const ended = once(child, "exit");
    child.kill("SIGKILL");
    await ended;
  }

  /** It hears and says nothing until `resume`, as when a phone has lost its network without a word. */
  pause(): void {
    this.#child?.kill("SIGSTOP");
  }

  resume(): void {
    this.#child?.kill("SIGCONT");
  }

  async remove(): Promise<void> {
    await this.kill();
    rmSync(this.folder, { recursive: true, force: true });
  }
}

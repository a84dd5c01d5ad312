import "imports/startup/server/modules";
import { program } from "imports/manage/program";
import { outbox } from "korvessa-platform/jobs/outbox";
import { testFolder } from "korvessa-platform/store/testing";
import { stopEverything } from "korvessa-platform/web/stopping";
import { afterAll, beforeAll, vi } from "vitest";

/** Runs commands on a store of their own. */
export function openCommands() {
  const folder = testFolder();
  const said: string[] = [];
  beforeAll(() => {
    vi.stubEnv("DATA_DIR", folder);
    vi.spyOn(console, "log").mockImplementation((text) => void said.push(String(text)));
    vi.spyOn(console, "warn").mockReturnValue(undefined);
  });
  afterAll(() => stopEverything(10_000));

  /** Runs a command as the shell would, in the words that follow "npm run manage --". Answers what it says last. */
  async function manage(...words: string[]): Promise<string> {
    await outbox.during(() => program().parseAsync(words, { from: "user" }));
    return said.at(-1) ?? "";
  }
  return { folder, said, manage };
}

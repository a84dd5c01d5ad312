import "imports/startup/server/modules";
import { program } from "imports/manage/program";
import { describeProblem } from "imports/manage/problems";
import { stopEverything } from "korvessa-platform/web/stopping";
import { outbox } from "korvessa-platform/jobs/outbox";

const STOP_MILLISECONDS = 25_000;

for (const signal of ["SIGINT", "SIGTERM"])
  process.on(signal, () => void stopEverything(STOP_MILLISECONDS).then(() => process.exit(1)));

try {
  // What follows from a command outside of this process has happened, or failed, when the command ends.
  await outbox.during(() => program().parseAsync());
} catch (error) {
  console.error(describeProblem(error));
  process.exitCode = 1;
}
const succeeded = await stopEverything(STOP_MILLISECONDS);
process.exit(succeeded ? process.exitCode : 1);

type Task = Readonly<{ name: string; run: () => void | Promise<void> }>;

const tasks: Task[] = [];
let stopping: Promise<boolean> | undefined;

/**
 * Says what has to happen before this process ends. The tasks run one after the other, the latest first: what
 * was opened last closes first, so whatever a task still needs is there.
 */
export function onStop(name: string, run: () => void | Promise<void>): void {
  tasks.push({ name, run });
}

async function runAll(): Promise<boolean> {
  let succeeded = true;
  for (const { name, run } of tasks.toReversed()) {
    try {
      await run();
    } catch (error) {
      succeeded = false;
      console.error(`Stopping ${name} failed:`, error);
    }
  }
  return succeeded;
}

/** Runs all tasks, once however often it is asked for. Answers whether they succeeded within the time. */
export function stopEverything(milliseconds: number): Promise<boolean> {
  stopping ??= Promise.race([
    runAll(),
    new Promise<boolean>((resolve) => {
      setTimeout(() => {
        console.error(`Not everything had stopped within ${milliseconds / 1000} seconds`);
        resolve(false);
      }, milliseconds).unref();
    }),
  ]);
  return stopping;
}

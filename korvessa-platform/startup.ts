type Task = () => void;

let waiting: Task[] | undefined = [];

/** Runs a task once all modules are loaded and the data layer is ready; at once when that has happened. */
export function startup(task: Task): void {
  if (waiting) waiting.push(task);
  else task();
}

/** Called by the process's entry module, after everything is imported. */
export function runStartup(): void {
  const tasks = waiting ?? [];
  waiting = undefined;
  for (const task of tasks) task();
}

import { runAll } from "korvessa-platform/publications/run-all";

type Task = () => void;

/** Longer than this, in milliseconds, nobody else has to wait. */
const LONGEST_TURN = 5;

const waiting: Task[] = [];
let isScheduled = false;

function* tasksOfOneTurn(): Generator<Task> {
  const end = performance.now() + LONGEST_TURN;
  let done = 0;
  for (let task = waiting[0]; task && performance.now() < end; task = waiting[done]) {
    done++;
    yield task;
  }
  waiting.splice(0, done);
}

function takeTurn(): void {
  runAll(tasksOfOneTurn(), "A publication's task");
  isScheduled = waiting.length > 0;
  if (isScheduled) setImmediate(takeTurn);
}

/**
 * Runs tasks in their order, soon, but only for a few milliseconds at a stretch. When ten thousand publications
 * have to look again because a minute is over, the calls that come in meanwhile are answered in between.
 */
export function runInTurn(task: Task): void {
  waiting.push(task);
  if (isScheduled) return;
  isScheduled = true;
  queueMicrotask(takeTurn);
}

/**
 * Who works when. A call is answered at once; what concerns many, or takes long, is done in short turns
 * between the calls.
 */

type Task = () => boolean | void;

/** In milliseconds. */
const SHORTEST_TURN = 1;
/** Of the time that others had since the last turn: however many calls come in, the rest goes on beside them. */
const SHARE = 0.5;

const waiting: Task[] = [];
let isScheduled = false;
let lastEnd = 0;
let first: Promise<unknown> | undefined;

/** Lets a piece of work pass that calls wait for, and that needs this thread only at its end. */
export function letPass(work: Promise<unknown>): void {
  first = work;
}

/** Resolves when those have had their turn who were waiting, or have come meanwhile. Long work asks for it between its parts. */
export async function othersTurn(): Promise<void> {
  const awaited = first;
  first = undefined;
  // Whoever waits for it hears of a failure.
  await awaited?.catch(() => {});
  await new Promise((resolve) => setImmediate(resolve));
}

/** In milliseconds. So long at a stretch calls are answered as they come, before anything else is looked at. */
const LONGEST_STRETCH = 20;

const calls: (() => void)[] = [];
let postponed = 0;
let stretch = 0;
let isStretchEnding = false;

function takeCall(call: () => void): void {
  const start = performance.now();
  try {
    call();
  } finally {
    stretch += performance.now() - start;
    if (!isStretchEnding) {
      isStretchEnding = true;
      setImmediate(beginStretch);
    }
  }
}

function beginStretch(): void {
  isStretchEnding = false;
  stretch = 0;
  for (let call = calls.shift(); call; call = stretch < LONGEST_STRETCH ? calls.shift() : undefined)
    takeCall(call);
}

/**
 * Begins a call: at once, unless so many have come together that everybody else would have to wait for all of them.
 * They keep their order.
 */
export function beginCall(call: () => void): void {
  if (calls.length === 0 && stretch < LONGEST_STRETCH) takeCall(call);
  else {
    calls.push(call);
    postponed++;
  }
}

/** How many calls have had to wait until now. */
export const postponedCalls = (): number => postponed;

function takeTurn(): void {
  const start = performance.now();
  const end = start + Math.max(SHORTEST_TURN, SHARE * (start - lastEnd));
  let done = 0;
  for (let task = waiting[0]; task && performance.now() < end; task = waiting[done])
    if (!goesOn(task)) done++;
  waiting.splice(0, done);
  lastEnd = performance.now();
  isScheduled = waiting.length > 0;
  if (isScheduled) void othersTurn().then(takeTurn);
}

function goesOn(task: Task): boolean {
  try {
    return task() === true;
  } catch (error) {
    console.error("A task of many failed:", error);
    return false;
  }
}

/**
 * Runs tasks in their order, soon, but only for a few milliseconds at a stretch. A long one does a part and answers
 * true: it goes on before the others begin.
 */
export function runInTurn(task: Task): void {
  waiting.push(task);
  if (isScheduled) return;
  isScheduled = true;
  lastEnd = performance.now();
  queueMicrotask(takeTurn);
}

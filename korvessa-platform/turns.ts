/**
 * Who works when. A call is answered at once; what concerns many, or takes long, is done in short turns
 * between the calls.
 */

import type { IncomingMessage } from "node:http";
import { afterwards } from "korvessa-platform/afterwards";
import { addressOf } from "korvessa-platform/client-address";
import { Rotation } from "korvessa-platform/rotation";

type Task = () => boolean | void;

/** In milliseconds. */
const SHORTEST_TURN = 1;
/** Of the time that others have worked since the last turn: however many calls come in, the rest goes on beside them. */
const SHARE = 0.5;

const waiting: Task[] = [];
let isScheduled = false;
let workedAtEnd = 0;
let first: Promise<unknown> | undefined;

/** Lets a piece of work pass that calls wait for, and that needs this thread only at its end. */
export function letPass(work: Promise<unknown>): void {
  // Whoever waits for it hears of a failure.
  const done = work
    .catch(() => {})
    .then(() => {
      if (first === done) first = undefined;
    });
  first = done;
}

/** In milliseconds. So long at most long work lets others pass who keep coming. */
const LONGEST_PAUSE = 2;

/** Resolves when those have had their turn who were waiting, or have come meanwhile. Long work asks for it between its parts. */
export async function othersTurn(): Promise<void> {
  const end = performance.now() + LONGEST_PAUSE;
  do {
    await first;
    await new Promise((resolve) => setImmediate(resolve));
    // Who has come in this moment would else wait for the whole next part, and then for the disk.
  } while (first && performance.now() < end);
}

/** Gives each who asks a turn of their own, in their order: however many come at the same moment, others work between them. */
export function turnsOfTheirOwn(): () => Promise<void> {
  let last = Promise.resolve();
  return () => (last = last.then(othersTurn));
}

/**
 * Makes one thing after the other, with room for the calls between them: however much visitors ask for at once, a call
 * waits for one of their things at most, and the next visitor for one of each address. Nothing is made for those who have
 * gone meanwhile.
 */
export class Line {
  readonly #waiting = new Rotation<() => Promise<unknown>>();
  #isMaking = false;

  make<Made>(request: IncomingMessage, work: () => Made | Promise<Made>): Promise<Made> {
    const { socket } = request;
    return new Promise((resolve, reject) => {
      const make = async (): Promise<Made> => {
        if (!socket.destroyed) await othersTurn();
        if (socket.destroyed) throw new Error("Whoever has asked for this has gone");
        return work();
      };
      this.#waiting.add(addressOf(request), () => make().then(resolve, reject));
      void this.#makeAll();
    });
  }

  async #makeAll(): Promise<void> {
    if (this.#isMaking) return;
    this.#isMaking = true;
    for (let make = this.#waiting.take(); make; make = this.#waiting.take()) await make();
    this.#isMaking = false;
  }
}

/** In milliseconds. So long at a stretch calls are answered as they come, before anything else is looked at. */
const LONGEST_STRETCH = 20;

/** For so many milliseconds after a call others are expected. */
const CALLS_FOLLOW = 100;

const calls = new Rotation<() => void>();
let postponed = 0;
let lastCall = -Infinity;
let stretch = 0;
let isStretchEnding = false;

function takeCall(call: () => void): void {
  const start = performance.now();
  try {
    call();
  } finally {
    lastCall = performance.now();
    stretch += lastCall - start;
    if (!isStretchEnding) {
      isStretchEnding = true;
      setImmediate(beginStretch);
    }
  }
}

function beginStretch(): void {
  isStretchEnding = false;
  stretch = 0;
  for (let call = calls.take(); call; call = stretch < LONGEST_STRETCH ? calls.take() : undefined)
    takeCall(call);
}

/**
 * Begins a call: at once, unless so many have come together that everybody else would have to wait for all of them.
 * Those of one kind keep their order; the kinds take turns.
 */
export function beginCall(kind: string, call: () => void): void {
  if (calls.isEmpty && stretch < LONGEST_STRETCH) takeCall(call);
  else {
    calls.add(kind, call);
    postponed++;
  }
}

/** Whether people are calling now: long work leaves them room. */
export const areCallsComing = (): boolean => performance.now() - lastCall < CALLS_FOLLOW;

/** How many calls have had to wait until now. */
export const postponedCalls = (): number => postponed;

const eventLoop = KORVESSA_SIDE === "server" ? (await import("node:perf_hooks")).performance : undefined;

/** The milliseconds for which this thread has worked until now: who waits for the disk takes up nobody's time. */
const worked = (): number => eventLoop?.eventLoopUtilization().active ?? 0;

function takeTurn(): void {
  const end = performance.now() + Math.max(SHORTEST_TURN, SHARE * (worked() - workedAtEnd));
  let done = 0;
  for (let task = waiting[0]; task && performance.now() < end; task = waiting[done])
    if (!goesOn(task)) done++;
  waiting.splice(0, done);
  workedAtEnd = worked();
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
  workedAtEnd = worked();
  // It will run the tasks of others too, so it belongs to nobody's call.
  afterwards(first ? () => void othersTurn().then(takeTurn) : takeTurn);
}

import type { Repeat, Retry } from "korvessa-platform/jobs/job-document";

const MINUTE = 60_000;

/** A number of its own is taken as it is. */
const PRIORITIES = { low: 10, normal: 0, medium: -5, high: -10, critical: -15 } as const;
export type Priority = keyof typeof PRIORITIES | number;

export const isPriority = (value: unknown): value is Priority =>
  typeof value === "number" || (typeof value === "string" && Object.hasOwn(PRIORITIES, value));

/** A number alone says how often; what is not said has its usual value. */
export type RetryOption = number | Partial<Retry>;
export type RepeatOption = number | boolean | Partial<Repeat>;

export type JobOptions = Readonly<{
  priority?: Priority | undefined;
  retry?: RetryOption | undefined;
  repeat?: RepeatOption | undefined;
  /** Milliseconds from now until the first run. */
  delay?: number | undefined;
  /** The time before which the job does not run; it holds over the delay. */
  after?: Date | undefined;
}>;

export const toPriority = (priority: Priority): number =>
  typeof priority === "number" ? priority : PRIORITIES[priority];

export const NO_RETRY: Retry = { retries: 0, wait: MINUTE, backoff: "constant" };

export const toRetry = (option: RetryOption): Retry =>
  typeof option === "number"
    ? { ...NO_RETRY, retries: option }
    : { ...NO_RETRY, retries: Number.MAX_SAFE_INTEGER, ...option };

export function toRepeat(option: RepeatOption): Repeat | undefined {
  const always = { repeats: Number.MAX_SAFE_INTEGER, wait: 5 * MINUTE };
  if (option === true) return always;
  if (option === false || option === 0) return undefined;
  return typeof option === "number" ? { ...always, repeats: option } : { ...always, ...option };
}

/** When a job runs again after its failure; nothing when it does not. */
export function nextRetry(
  { retries, wait, backoff, until }: Retry,
  retried: number,
  now = new Date(),
): Date | undefined {
  if (retried >= retries) return undefined;
  // The exponent is bounded because dates end: a wait that long is for ever in any case.
  const factor = backoff === "exponential" ? 2 ** Math.min(retried, 20) : 1;
  const next = new Date(now.getTime() + wait * factor);
  return until && next > until ? undefined : next;
}

import type { JobCollection } from "korvessa-platform/jobs/job-collection";
import type { JobData, JobDocument } from "korvessa-platform/jobs/job-document";
import { toPriority, toRepeat, toRetry } from "korvessa-platform/jobs/job-options";
import type { Priority, RepeatOption, RetryOption } from "korvessa-platform/jobs/job-options";

/** In milliseconds. */
const LONG = 5000;

/** Waits for an answer from outside. When it takes long, others get the place of the job that waits, by its `aside`. */
export async function waitFor<Answer>(
  answer: Promise<Answer>,
  aside: (end: Promise<unknown>) => unknown,
): Promise<Answer> {
  const end = Promise.allSettled([answer]);
  const timer = setTimeout(aside, LONG, end);
  await end;
  clearTimeout(timer);
  return answer;
}

/** A job that can still be set up and is then saved, or one that runs and says how it fares. */
export class Job {
  #document: JobDocument;

  constructor(
    readonly jobs: JobCollection,
    document: JobDocument,
    /** Aborted when the job is cancelled or the server stops. A job that then throws runs again after a stop. */
    readonly signal: AbortSignal = new AbortController().signal,
    /** Waits for something that is no work, such as a busy outside system: meanwhile another job has this one's place. */
    readonly aside: <Result>(end: Promise<Result>) => Promise<Result> = (end) => end,
  ) {
    this.#document = document;
  }

  get _id(): string {
    return this.#document._id;
  }

  get type(): string {
    return this.#document.type;
  }

  get data(): JobData {
    return this.#document.data;
  }

  get document(): JobDocument {
    return this.#document;
  }

  #with(fields: Partial<JobDocument>): this {
    this.#document = { ...this.#document, ...fields };
    return this;
  }

  priority(priority: Priority): this {
    return this.#with({ priority: toPriority(priority) });
  }

  retry(option: RetryOption): this {
    return this.#with({ retry: toRetry(option) });
  }

  repeat(option: RepeatOption): this {
    return this.#with({ repeat: toRepeat(option) });
  }

  delay(milliseconds: number): this {
    return this.after(new Date(Date.now() + milliseconds));
  }

  after(time: Date): this {
    return this.#with({ after: time });
  }

  /** Stores the job, with whatever else the running transaction writes. Answers its id. */
  save(): string {
    return this.jobs.insert(this.#document);
  }

  /** Tells those who watch the job how much of it is done. */
  progress(completed: number, total: number): void {
    this.jobs.note(this.#document, { progress: { completed, total } });
  }

  /** Ends the job. Answers false when it no longer ran here, because it was cancelled for example. */
  done(result?: unknown): boolean {
    return this.jobs.finish(this.#document, { result });
  }

  /** Ends this run without success; the job runs again when its retries allow it, unless the failure is final. */
  fail(failure: unknown, { isFinal = false } = {}): boolean {
    return this.jobs.finish(this.#document, { failure, isFinal });
  }
}

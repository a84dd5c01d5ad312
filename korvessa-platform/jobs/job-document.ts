import type { Document } from "korvessa-platform/documents/types";

/** What a job needs to know. It is stored with the job, so it holds whatever may be gone by then. */
export type JobData = Readonly<Record<string, unknown>>;

/**
 * "waiting" for its time and for a free server, "ready" to go on after the server that ran it has stopped, or
 * "paused"; then "running"; at the end "completed", "failed" or "cancelled".
 */
export type JobStatus = "waiting" | "paused" | "ready" | "running" | "failed" | "cancelled" | "completed";

/** How often, and when, a failed run is followed by another one. */
export type Retry = Readonly<{
  /** Further runs after the first: 3 means up to four runs in all. */
  retries: number;
  /** Milliseconds between a failure and the next run; "exponential" doubles them each time. */
  wait: number;
  backoff: "constant" | "exponential";
  until?: Date | undefined;
}>;

/** The job is created anew, with an id of its own, each time it has ended. */
export type Repeat = Readonly<{ repeats: number; wait: number; until?: Date | undefined }>;

export type JobDocument = Readonly<{
  _id: string;
  type: string;
  data: JobData;
  status: JobStatus;
  /** Of two ready jobs the one with the smaller number runs first. */
  priority: number;
  /** Not to run before this time. */
  after: Date;
  retry: Retry;
  retried: number;
  repeat?: Repeat | undefined;
  /** The server that runs the job, and until when the others believe that it does. */
  lease?: Readonly<{ by: string; until: Date }> | undefined;
  /** How often a server ended in the middle of this job. */
  interrupted: number;
  progress?: Readonly<{ completed: number; total: number }> | undefined;
  result?: unknown;
  failure?: unknown;
  createdAt: Date;
  updatedAt: Date;
}>;

const isJobDocument = (document: Document): document is Document & JobDocument =>
  typeof document["type"] === "string" &&
  typeof document["status"] === "string" &&
  typeof document["retry"] === "object" &&
  document["after"] instanceof Date;

export function toJobDocument(document: Document): JobDocument {
  if (!isJobDocument(document)) throw new Error(`The stored job ${document._id} cannot be read`);
  return document;
}

import type { JobHandler } from "korvessa-platform/jobs/worker";

export const jobHandlers = new Map<string, JobHandler>();

/** Says who does the work of a type of jobs. A job of a type that nobody does fails. */
export function handleJobs(type: string, handler: JobHandler): void {
  if (jobHandlers.has(type)) throw new Error(`Jobs of type ${type} are done already`);
  jobHandlers.set(type, handler);
}

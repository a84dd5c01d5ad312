import type { WriteCallback } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { JobCollection } from "korvessa-platform/jobs/job-collection";
import type { JobData } from "korvessa-platform/jobs/job-document";
import type { JobOptions } from "korvessa-platform/jobs/job-options";

type NewJob = Readonly<{ type: string; params?: JobData; options?: JobOptions }>;

/** Hands work to the jobs service: a row, stored with what the running transaction writes. Answers its id. */
export default function createJob({ type, params, options }: NewJob, callback?: WriteCallback): string {
  const jobs = getCollection("jobs");
  if (!(jobs instanceof JobCollection)) throw new Error('The collection "jobs" keeps no jobs');
  const id = jobs.create(type, params, options);
  callback?.(undefined, id);
  return id;
}

import { JobCollection } from "korvessa-platform/jobs/job-collection";

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    jobs: JobCollection;
  }
}

/** Work that outlives the call that asked for it. */
export const JobsCollection = new JobCollection("jobs");

export default JobsCollection;

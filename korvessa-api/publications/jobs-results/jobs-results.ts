import { publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** How the jobs have ended that the reader has started. */
publication("jobsResults/jobsResults#byJobsIds", ({ find }) =>
  find(COLLECTIONS_NAMES.JOBS_RESULTS, "jobsIds"),
);

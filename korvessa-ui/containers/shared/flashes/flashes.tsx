import { getCollection } from "korvessa-platform/collection/registry";
import { JOBS_RESULTS_TYPES } from "korvessa-ui/containers/shared/flashes/jobs-results-types";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { AppDispatch, StoreState } from "korvessa-ui/store-state";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { compact } from "korvessa-vendor/lodash";
import { useEffect } from "korvessa-vendor/react";
import { useDispatch, useSelector } from "korvessa-vendor/react-redux";

/** The jobs for which open flashes wait, as one text: the same jobs are no change. */
const selectJobs = ({ flashes }: StoreState): string =>
  compact(
    flashes
      .get("flashes")
      .map(({ jobId }) => jobId)
      .toArray(),
  ).join();

/** Tells the user what has become of the jobs that they have started, in the place of the flashes that wait for them. */
export function FlashesContainer() {
  const dispatch = useDispatch<AppDispatch>();
  const jobs = useSelector(selectJobs);
  const results = useTracker(() => {
    const jobsIds = jobs.split(",").filter(Boolean);
    if (jobsIds.length === 0) return [];
    if (subscribe("jobsResults/jobsResults#byJobsIds", { jobsIds }).isLoading()) return [];
    return getCollection(COLLECTIONS_NAMES.JOBS_RESULTS)
      .find({ jobId: { $in: jobsIds } })
      .fetch();
  }, [jobs]);
  useEffect(() => {
    for (const { type, data } of results)
      JOBS_RESULTS_TYPES[type ?? ""]?.consume({ dispatch, data: Object(data) });
  }, [results, dispatch]);
  return null;
}

export default FlashesContainer;

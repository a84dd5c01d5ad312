/*
 * Queues jobs that fill the label sets of meetings with sample labels, and makes no labels itself.
 * The sets must exist by then, as one job is made for each set found.
 */
import { findLabelSets } from "korvessa-collections/collections/communities/data-creators/attributes";
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import { getSamplesConfig } from "korvessa-collections/collections/communities/data-creators/defaults/samples";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";

/** In development each set of meeting labels gets some samples. */
const createSampleMeetingLabels: Creator = ({ accountId, communityId, hasOwnContent }) => {
  logObjectCreation("Creating defaults meetings labels");
  // A community with its own content gets no samples, and neither does one whose samples
  // configuration says nothing about meeting labels.
  const label = hasOwnContent ? undefined : getSamplesConfig(communityId)?.meetings?.label;
  if (!label) return;
  logObjectCreation("enqueuing meetings label sample creation", label);
  // Each job carries the id of its own set: with Tracks and Keywords and a size of 5, two jobs ask
  // for 5 labels each.
  for (const { _id: labelSetId } of findLabelSets(communityId, COLLECTIONS_NAMES.MEETINGS))
    createJob({
      type: JOB_TYPES.CREATE_SAMPLES,
      params: { accountId, communityId, meetings: { label: { ...label, labelSetId } } },
    });
};

export default createSampleMeetingLabels;

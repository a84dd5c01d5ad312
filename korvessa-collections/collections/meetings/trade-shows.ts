/*
 * Queues a job for each matching meeting to make its booths, on the server only. The job's id is
 * stored on the meeting, and meetings whose last job reports isReady are passed over.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";

/** Has the booths of trade shows made anew, unless that is about to happen. */
export function markToProcessTradeShows(selector: Selector): void {
  if (!isServer) return;
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS);
  const fields = { startsAt: 1, "tradeShowData.lastJobId": 1, communityId: 1 } as const;
  for (const meeting of meetings.find(selector, { fields }).fetch()) {
    if (meeting.getStatusLastTradeShowJob().isReady) continue;
    const { _id: meetingId, startsAt, communityId } = meeting;
    // A failed job is tried up to 7 more times, with waits that grow from 30 seconds, but not
    // beyond the start of the trade show.
    const lastJobId = createJob({
      type: JOB_TYPES.MEETINGS_ZEMLO_CREATE_TRADE_SHOWS,
      params: { meetingId },
      options: { retry: { retries: 7, wait: 30_000, until: startsAt, backoff: "exponential" } },
    });
    const $set = { "tradeShowData.lastJobId": lastJobId };
    // Noting the job's id is bookkeeping, so it runs no hooks of the meetings.
    meetings.update(meetingId, { $set }, { communityId, noHooks: true });
  }
}

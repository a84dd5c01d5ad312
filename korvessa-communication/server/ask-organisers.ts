/*
 * Once an hour a job looks for launched events that ended at least a day ago and queues a survey
 * for their administrators. Startup keeps the job repeating, and the handler registered here runs
 * askOrganisers. Each event that is asked gets a mark in the same transaction as its campaign,
 * which is what keeps the hourly runs from asking again.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import { startup } from "korvessa-platform/startup";
import { findAdministrators } from "korvessa-collections/collections/people/administrators";
import createSystemCampaign from "korvessa-communication/utilities/create-system-campaign";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { TYPES } from "korvessa-utilities/constants/notifications";
import { ROUTE_TYPES } from "korvessa-utilities/constants/routes";
import { serviceAddress } from "korvessa-utilities/constants/service-address";

const HOUR = 3_600_000;

/** On the day after the event; later than that nobody remembers much of it. */
const DAYS_AFTERWARDS = 1;
const MOST_DAYS = 14;

/** Asks those who look after an event how it was, once. Without the address of a survey nobody is asked. */
export function askOrganisers(): void {
  const customUrl = serviceAddress("eventSurvey", "");
  if (!customUrl) return;
  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
  const earliest = moment().subtract(MOST_DAYS, "days");
  // Campaign and mark are written together or not at all; a crash between them would otherwise
  // have the next run ask a second time. The limit is worked out before, so a repeated attempt
  // uses the same one.
  atomic(
    () => {
      const ended = communities.getEndedEvents(DAYS_AFTERWARDS, { hasLaunched: true, removedAt: null });
      for (const { _id: communityId, endsAt } of ended) {
        // An event that ended 20 days ago is passed over and gets no mark; one that ended 5 days
        // ago goes on.
        if (moment(endsAt).isBefore(earliest)) continue;
        createSystemCampaign({
          communityId,
          systemCampaignName: SYSTEM_CAMPAIGNS.SEND_ADMIN_END_OF_EVENT_SURVEY,
          audienceList: findAdministrators(communityId),
          notificationData: {
            type: TYPES.ENCODED_ROUTE,
            route: { type: ROUTE_TYPES.CUSTOM_URL, customUrl },
          },
        });
        communities.update(communityId, { $set: { hasSentEndOfEventSurvey: true } }, { noHooks: true });
      }
    },
    { mayRepeat: true },
  );
}

handleJobs(JOB_TYPES.SEND_END_OF_EVENT_SURVEY, askOrganisers);

startup(() => getCollection("jobs").keepRepeating(JOB_TYPES.SEND_END_OF_EVENT_SURVEY, HOUR));

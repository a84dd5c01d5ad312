/*
 * A job brings a community and a playerId; the push service is asked about that phone with the
 * community's own credentials, and the answer is stored under the pair.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { findPushService } from "korvessa-communication/server/services/push-service";
import { Id, schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

const phone = schema({ communityId: Id, playerId: String });

/** Keeps what the push service knows of a phone. */
async function getDeviceInfo(job: Job): Promise<void> {
  const { communityId, playerId } = phone.parse(job.data);
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  const { appId, apiKey } = community?.getPushNotificationSettings() ?? {};
  const service = findPushService();
  // Throwing makes the job fail, where a plain return would let it pass for done with nothing
  // stored.
  if (!service || !appId || !apiKey) throw new Error("No push service knows the phones of this community");
  const device = await service.describeDevice({ appId, apiKey }, playerId);
  const devices = getCollection(COLLECTIONS_NAMES.PEOPLE_DEVICES);
  // A phone described again renews its one entry, as the pair is the key.
  devices.upsert({ communityId, playerId }, { $set: device });
}

handleJobs(JOB_TYPES.GET_DEVICE_INFO, getDeviceInfo);

import type { Migration } from "korvessa-platform/store/migrations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** All that there were when communities began to remember them. */
const FIRST_TEMPLATES = [
  "Send App Password Reset Link",
  "Send App Signin Link",
  "Send Admin Signin Link",
  "Administrator Welcome",
  "Administrator End of Event Survey",
  "Public Message Notification",
  "Public Message Reply Notification",
  "Public Meeting Canceled Notification",
  "Private Message Notification",
  "Private Message Reply Notification",
  "Private Meeting Notification",
  "Lead Notification",
  "Anonymous Private Meeting Notification",
  "Private Meeting Canceled Notification",
  "Private Meeting Changed Notification",
  "Private Meeting Membership Changed Notification",
  "Public Meeting Reminder Notification",
  "Private Meeting Reminder Notification",
  "Auto Scheduler Completion Notification",
  "Talk now missed call notification",
];

/** Nobody knew whether a community had removed the template of a message, or was older than the message. */
export const rememberTemplates: Migration = {
  number: 11,
  name: "remember which messages each event has had",
  run: (store) =>
    void store
      .open(COLLECTIONS_NAMES.COMMUNITIES)
      .update({ systemCampaigns: null }, { $set: { systemCampaigns: FIRST_TEMPLATES } }, { multi: true }),
};

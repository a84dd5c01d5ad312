/*
 * Names the states of a campaign; a template is one too.
 */
import { table } from "../table";

export const CAMPAIGN_STATUS = table({
  TEMPLATE: "template",
  DRAFT: "draft",
  QUEUED: "queued",
  SENDING: "sending",
  PAUSED: "paused",
  COMPLETED: "completed",
  FAILED: "failed",
});

import type Community from "korvessa-collections/models/communities/community";

/** The event or campaign there to which the community's changes belong. */
export function requireSyncEvent({ salesforceIntegration }: Community): string {
  const event = salesforceIntegration?.webhookSyncEvent;
  if (!event) throw new Error("Event ID not configured");
  return event;
}

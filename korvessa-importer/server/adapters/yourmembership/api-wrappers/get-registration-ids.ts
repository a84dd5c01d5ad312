/*
 * Asks for the ids of an event's registrations and returns them as a flat list in the order of the
 * answer. An id element without text is dropped, and no elements give an empty list.
 */
import {
  type Access,
  callMethod,
  elementsOf,
} from "korvessa-importer/server/adapters/yourmembership/api-wrappers/api-utilities";
import { textOf } from "korvessa-utilities/common/operation";

export async function getRegistrationIds(
  { eventId, ...access }: Access & Readonly<{ eventId: string }>,
  method?: string,
): Promise<string[]> {
  const call = {
    callId: "002",
    method: "Sa.Events.Event.Registrations.GetIDs",
    elements: { EventID: eventId, Status: "2" },
  } as const;
  const answer = await callMethod(access, call, "Failed to get registrations ids", method);
  return elementsOf(answer, "RegistrationID").flatMap((id) => textOf(id, "_text") || []);
}

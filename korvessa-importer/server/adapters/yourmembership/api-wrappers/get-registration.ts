/*
 * Fetches one registration and reduces it to its own id, the member's id and the ids of its
 * sessions. Sessions without an id are left out, so the list of sessions holds no gaps.
 */
import {
  type Access,
  callMethod,
  elementsOf,
  elementText,
} from "korvessa-importer/server/adapters/yourmembership/api-wrappers/api-utilities";

/**
 * Either of the two single ids is null when its element is missing, so whoever lists them has to
 * drop the nulls.
 */
export type Registration = Readonly<{
  "Registration Id": string | null;
  "member Id": string | null;
  "Session Ids": readonly string[];
}>;

/** Who has registered for an event, and for which of its sessions. */
export async function getRegistration(registrationId: string, access: Access): Promise<Registration> {
  const call = {
    callId: "002",
    method: "Sa.Events.Event.Registration.Get",
    elements: { RegistrationID: registrationId },
  } as const;
  const answer = await callMethod(access, call, "Failed to get registration");
  return {
    "Registration Id": elementText(answer, "RegistrationID"),
    "member Id": elementText(answer, "MemberID"),
    "Session Ids": elementsOf(answer, "Sessions")
      .flatMap((sessions) => elementsOf(sessions, "Session"))
      .flatMap((session) => elementText(session, "ID") || []),
  };
}

/*
 * Posts the call for one event and turns its sessions into flat records. It uses request directly
 * and not callMethod, so it checks the status and the length of the body itself, before readAnswer
 * parses the text and checks the error code inside.
 */
import { request } from "korvessa-importer/server/adapters/common/request";
import { URL } from "korvessa-importer/server/adapters/yourmembership/api-wrappers/api-constants";
import {
  type Access,
  DECLARATION,
  elementsOf,
  elementText,
  readAnswer,
  writeCall,
} from "korvessa-importer/server/adapters/yourmembership/api-wrappers/api-utilities";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";

/**
 * A missing element gives null, so the records have the same columns whatever the service leaves
 * out.
 */
const toRecord = (session: unknown) => ({
  Id: elementText(session, "ID"),
  Name: elementText(session, "Name"),
  Description: elementText(session, "Description"),
  "Seat Limit": elementText(session, "SeatLimit"),
  "Start Date Time": elementText(session, "StartDateTime"),
  "End Date Time": elementText(session, "EndDateTime"),
});

/** The sessions of an event: those without a group, then group by group. */
export default async function getYourmembershipEvent({
  eventId,
  ...access
}: Access & Readonly<{ eventId: string }>): Promise<ReturnType<typeof toRecord>[]> {
  const call = { callId: "001", method: "Sa.Events.Event.Get", elements: { EventID: eventId } } as const;
  const { status, statusText, bytes } = await request(
    {
      url: URL(),
      headers: { "Content-Type": "application/x-www-form-urlencoded" },
      body: DECLARATION + writeCall(access, call),
    },
    "POST",
  );
  // The status is checked before the length, so a refusal with an empty body is reported by its
  // status.
  if (status !== 200) throw new ImporterError(`Received status ${status} - ${statusText}`);
  if (bytes.length === 0) throw new ImporterError("No response was received.");
  const event = readAnswer(bytes.toString(), call.method);
  const groups = elementsOf(event, "SessionGroups").flatMap((all) => elementsOf(all, "SessionGroup"));
  // The ungrouped part and the groups both hold Session elements, so one pass reads them all.
  return [...elementsOf(event, "UngroupedSessions"), ...groups]
    .flatMap((group) => elementsOf(group, "Session"))
    .map(toRecord);
}

/*
 * Finds out how a person and a meeting here are known to a Salesforce customer. `getContext` turns
 * both into outside ids, looks the contact up among the partners of the synchronised event and
 * then among the fellows, and last looks for the record that ties the attendee to the session.
 * `PARTNER` and `FELLOW` hold the names that these queries, and the callers who write afterwards,
 * have to use together.
 */
import type Community from "korvessa-collections/models/communities/community";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import {
  escapeSoql,
  executeQuery,
} from "korvessa-importer/server/adapters/salesforce/salesforce-execute-query";
import { outsideIdIn } from "korvessa-importer/server/webhooks/records";
import { requireSyncEvent } from "korvessa-importer/server/webhooks/salesforce/sync-event";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Partners and fellows are kept apart there, and so are their places in sessions. */
export const PARTNER = {
  attendees: "Partner_Attendee__c",
  participations: "Partner_Attendee_Session__c",
  attendeeField: "Partner_Attendee__c",
} as const;
/**
 * Mind the names: the object is `Constituent_Attendees__c`, but the field that refers to it is
 * `Constituent_Attendee__c`. For partners the two are the same.
 */
export const FELLOW = {
  attendees: "Constituent_Attendees__c",
  participations: "Constituent_Session_Participation__c",
  attendeeField: "Constituent_Attendee__c",
} as const;

type Asked = Readonly<{
  personId: string | undefined;
  meetingId: string | undefined;
  /** By what the customer knew both when the person left the meeting: they may be gone since. */
  outsideIds?: unknown;
  community: Community;
}>;

type Found = Readonly<{ Id: string }>;

export type Context = Readonly<{
  meeting: Meeting | undefined;
  partner: Found | undefined;
  constituent: Found | undefined;
  /** What ties the attendee to the session already. */
  sessionParticipation: Found | undefined;
  /** For the log. */
  queryResult: readonly (readonly Fields[])[];
  /**
   * The kind of record for places in sessions that goes with the attendee found. It is that of the
   * fellows also when nobody was found.
   */
  apiName: string;
}>;

/**
 * Goes by the first record alone; an empty answer, or a record without an id, counts as not found.
 */
const foundIn = (records: readonly Fields[]): Found | undefined => {
  const Id = textOf(records[0], "Id");
  return Id ? { Id } : undefined;
};

/** What the customer knows of a person and a meeting. People are known by the ids of their contacts. */
export async function getContext({ personId, meetingId, outsideIds, community }: Asked): Promise<Context> {
  const communityId = community._id;
  const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne({ _id: meetingId ?? null, communityId });
  const profile = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({
    personId: personId ?? null,
    communityId,
  });
  const event = requireSyncEvent(community);
  // Ids noted when the person left come before the stored ones, so a tie can still be found after
  // the profile or the meeting was removed.
  const contact = textOf(outsideIds, "person") ?? outsideIdIn(profile);
  const session = textOf(outsideIds, "meeting") ?? meeting?.externalId;
  const queryResult: Fields[][] = [];
  // Keeps each answer, empty ones too, in the order of asking.
  const ask = async (query: string): Promise<Found | undefined> => {
    const records = await executeQuery(query, community);
    queryResult.push(records);
    return foundIn(records);
  };
  const findAttendee = ({ attendees }: typeof PARTNER | typeof FELLOW): Promise<Found | undefined> =>
    ask(
      `SELECT Id FROM ${attendees} WHERE Event__c = '${escapeSoql(event)}' AND Contact__r.Id = '${escapeSoql(contact)}'`,
    );
  const partner = contact ? await findAttendee(PARTNER) : undefined;
  // Fellows are asked only when no partner was found, so at most one of the two is set.
  const constituent = contact && !partner ? await findAttendee(FELLOW) : undefined;
  const { participations: apiName, attendeeField } = partner ? PARTNER : FELLOW;
  const attendee = partner ?? constituent;
  // Undefined has two meanings: the tie doesn't exist, or it could not be looked for because the
  // attendee or the session is unknown.
  const sessionParticipation =
    attendee && session
      ? await ask(
          `SELECT Id FROM ${apiName} WHERE ${attendeeField} = '${escapeSoql(attendee.Id)}' AND Session__c = '${escapeSoql(session)}'`,
        )
      : undefined;
  return { meeting, partner, constituent, sessionParticipation, queryResult, apiName };
}

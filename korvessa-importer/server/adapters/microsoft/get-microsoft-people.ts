/*
 * Merges the attendees and speakers of an event into one record for each contact. Both lists are
 * read with the contact expanded, given its id under one common field, and grouped by it; toRecord
 * then makes a record of each group. The rows themselves go to fetched beside the records.
 */
import { connectionOf, dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { formatted, readerFor } from "korvessa-importer/server/adapters/microsoft/api-wrappers/api";
import { microsoftSettings } from "korvessa-importer/server/adapters/microsoft/settings";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { INTEGRATION_FIELDS } from "korvessa-utilities/constants/data-feeds";
import { groupBy } from "korvessa-vendor/lodash";

/** Nothing when no row of the person says who it is. */
function toRecord(membershipId: string, rows: readonly Fields[]): Fields[] {
  // The two lists expand different fields, so the field that holds a record tells which list a row
  // came from.
  const attendee = rows.find((row) => isFields(row["ams_attendeecontactid"]));
  const speaker = rows.find((row) => isFields(row["ams_contactid"]));
  const contact = attendee?.["ams_attendeecontactid"] ?? speaker?.["ams_contactid"];
  if (!isFields(contact)) return [];
  // Someone who only speaks gets neither id nor Registration Status, as both belong to the
  // attendee row. An empty company counts as missing and gives way to the shown name of the parent
  // customer.
  return [
    {
      ...(attendee && {
        id: attendee["ams_eventattendeeid"],
        "Registration Status": attendee["ams_registrationstatus"],
      }),
      membershipId,
      "First Name": contact["firstname"],
      "Last Name": contact["lastname"],
      Email: contact["emailaddress1"],
      "Company Name": contact["company"] || formatted(contact, "_parentcustomerid_value"),
      Title: formatted(contact, "ams_contacttype"),
      "Phone Number": contact["telephone1"],
    },
  ];
}

/** Who attends an event or speaks there, each once. */
export const getMicrosoftPeople = dataFetcher(
  microsoftSettings,
  async ({ settings: { selectedEvent }, community }) => {
    const read = readerFor(community, connectionOf(community, INTEGRATION_FIELDS.MICROSOFT));
    const withContact = async (endpoint: string, contact: string): Promise<Fields[]> => {
      const rows = await read(endpoint, { selectedEvent, expand: [contact] });
      // The lists name their reference differently, as in _ams_attendeecontactid_value and
      // _ams_contactid_value; contact_id lets them be grouped together.
      return rows.map((row) => ({ ...row, contact_id: row[`_${contact}_value`] }));
    };
    const attendees = await withContact("ams_eventattendees", "ams_attendeecontactid");
    const speakers = await withContact("ams_eventspeakers", "ams_contactid");
    const rows = [...attendees, ...speakers];
    // Rows without a contact id fall into a group of their own, which toRecord drops when none of
    // them holds a contact.
    const people = Object.entries(groupBy(rows, "contact_id"));
    return fetched(
      people.flatMap(([id, same]) => toRecord(id, same)),
      rows,
    );
  },
);

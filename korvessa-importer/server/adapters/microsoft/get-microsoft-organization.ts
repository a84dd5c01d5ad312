/*
 * Reads the exhibitors and then the sponsors of an event and gives both as one list of company
 * records. Company and contact are expanded into each row, so toRecord can take the names and the
 * email from there without further requests. The type field tells the two kinds apart.
 */
import { connectionOf, dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { readerFor } from "korvessa-importer/server/adapters/microsoft/api-wrappers/api";
import { microsoftSettings } from "korvessa-importer/server/adapters/microsoft/settings";
import type { Fields } from "korvessa-platform/ejson";
import { memberOf } from "korvessa-utilities/common/operation";
import { INTEGRATION_FIELDS } from "korvessa-utilities/constants/data-feeds";

/**
 * A contact that is missing gives null for Staff and Email, so both fields are there in each
 * record. The fields of more come last and would replace any of the same name.
 */
const toRecord = (company: unknown, contact: unknown, more: Fields): Fields => ({
  "Company Name": memberOf(company, "name"),
  Staff: memberOf(contact, "fullname") ?? null,
  Email: memberOf(contact, "emailaddress1") ?? null,
  ...more,
});

/** An event's exhibitors, then its sponsors. */
export const getMicrosoftOrganization = dataFetcher(
  microsoftSettings,
  async ({ settings: { selectedEvent }, community }) => {
    const read = readerFor(community, connectionOf(community, INTEGRATION_FIELDS.MICROSOFT));
    const exhibitors = await read("ams_eventexhibitors", {
      selectedEvent,
      expand: ["ams_primarycontactid", "ams_accountid"],
    });
    // These names differ in case from the exhibitors' ones, and the rows below must be read with
    // the same spelling.
    const sponsors = await read("ams_eventsponsors", {
      selectedEvent,
      expand: ["ams_PrimaryContactID", "ams_SponsorID"],
    });
    return fetched([
      ...exhibitors.map((row) =>
        toRecord(row["ams_accountid"], row["ams_primarycontactid"], {
          Description: row["ams_brochuredescription"],
          Booth: row["ams_booths"],
          type: "Exhibitor",
        }),
      ),
      ...sponsors.map((row) =>
        toRecord(row["ams_SponsorID"], row["ams_PrimaryContactID"], {
          Description: row["ams_companydescription"],
          type: "Sponsor",
        }),
      ),
    ]);
  },
);

/*
 * Imports the registrants of one event with two queries in turn: the first gets the association's
 * partition key, which only the picture addresses need, and the second gets the registrations.
 * Each row becomes one record, built from defaults, the row's own columns under shortened names,
 * and the address of the picture.
 */
import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { dataFetcher, fetched, GAPS } from "korvessa-importer/server/adapters/common/data-fetcher";
import { executeQuery, literal } from "korvessa-importer/server/adapters/membersuite/execute-query";
import { debugMembersuite } from "korvessa-importer/server/adapters/membersuite/membersuite-log";
import { getDefaultFields } from "korvessa-importer/server/api/methods/data-feeds/helpers";
import type { Fields } from "korvessa-platform/ejson";
import { MembersuiteIntegrationSchema } from "korvessa-schema/models/communities/integrations/membersuite";
import { textOf } from "korvessa-utilities/common/operation";
import { mapKeys, omit } from "korvessa-vendor/lodash";

/**
 * Cut from the column names in toRecord: Individual.firstName becomes firstName, while Fee.name
 * stays as it is.
 */
const PERSON = "Individual.";
/**
 * Selected like the other columns, but it is only the last part of an address, so the record gets
 * profilePhoto in its place.
 */
const IMAGE = "Individual.image";

const COLUMNS = [
  "approved",
  "badgeCity",
  "badgeCountry",
  "badgeOrganization",
  "badgeState",
  "cancellationDate",
  "Category.name",
  "Fee.name",
  "Individual.ID",
  "Individual.firstName",
  "Individual.lastName",
  "Individual.middleName",
  "Individual.emailAddress",
  "Individual.title",
  "Individual.company",
  "Individual.designation",
  "Individual.notes",
  "Individual.prefix",
  "Individual.suffix",
  IMAGE,
  "Individual._preferred_address_line1",
  "Individual._preferred_address_line2",
  "Individual._preferred_address_postalCode",
];

/** An answer leaves out what has no value. */
const ALWAYS = [
  "cancellationDate",
  "firstName",
  "lastName",
  "middleName",
  "emailAddress",
  "title",
  "company",
  "designation",
  "notes",
  "prefix",
  "suffix",
];

/** Everybody whose registration is approved and paid. */
const registrationsOf = (eventId: string): string =>
  [
    "SELECT DISTINCT",
    COLUMNS.join(",\n"),
    "FROM",
    "EventRegistration",
    "WHERE",
    `Event.ID like ${literal(eventId)}`,
    "AND Order.BalanceDue = '0'",
    "AND Individual.LastModifiedDate > '1970-01-01T00:00:00.000Z'",
    "AND approved = TRUE",
    "ORDER BY Individual.LastModifiedDate",
  ].join("\n");

export const getMembersuitePeople = dataFetcher(
  MembersuiteIntegrationSchema,
  async ({ settings, afterDate }) => {
    const { associationId, eventId } = settings;
    debugMembersuite(`Last Modified Date: ${new Date(afterDate ?? 0).toISOString()}`);
    debugMembersuite(`Event Id: ${eventId}`);
    const ask = (query: string) => executeQuery({ dataFeedSettings: settings, query });
    // Only the first row is used, as the query asks for a single association.
    const [association] = await ask(
      `SELECT partitionKey FROM Association WHERE ID like ${literal(associationId)}`,
    );
    const partitionKey = textOf(association, "partitionKey");
    const rows = await ask(registrationsOf(eventId));
    debugMembersuite(`Result Value: ${JSON.stringify(rows)}`);

    const photoOf = (row: Fields): string | null => {
      const image = textOf(row, IMAGE);
      // Without a picture or a partition key no address can be built, and the record carries null.
      // Otherwise association as'1, key 7 and image a.png end the address with as'1/7/a.png.
      if (!image || !partitionKey) return null;
      return [addressOf("membersuiteImages"), associationId, partitionKey, image].join("/");
    };
    // The order counts: a column that the row has replaces its default. The row's own ID must go
    // before the names are shortened, because Individual.ID turns into ID as well: a row with ID
    // R1 and Individual.ID I1 gives a record with ID I1.
    const toRecord = (row: Fields): Fields => ({
      ...getDefaultFields(ALWAYS),
      ...mapKeys(omit(row, "ID", IMAGE), (_value, name) => name.replace(PERSON, "")),
      profilePhoto: photoOf(row),
    });
    // GAPS is spread last, so its fields win over any of the same name from fetched.
    return { ...fetched(rows.map(toRecord), rows), ...GAPS };
  },
);

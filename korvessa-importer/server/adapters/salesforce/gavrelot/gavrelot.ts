/*
 * Lists record types as events, and fetches contacts together with what is noted of them under the
 * chosen record type. Names of objects, relations and some columns come from the settings of the
 * tenant. The relation's name is used twice, in the subquery and in the path that reads its
 * result, so both must take the same value.
 */
import {
  ask,
  dataBy,
  events,
  rowsOf,
  tenantName,
  tenantSetting,
} from "korvessa-importer/server/adapters/salesforce/tenant";
import { get } from "korvessa-vendor/lodash";

const nameOf = (name: string): string => tenantName("gavrelot", name);

/** Events are the kinds of what the customer notes of its contacts for a conference. */
export const getGavrelotEvents = events(
  () =>
    `SELECT Id, Name FROM RecordType WHERE IsActive = true AND SobjectType IN ('${nameOf("informationObject")}', '${nameOf("sessionsObject")}')`,
);

/** What is noted of a contact for the event: null where there is nothing. */
const INFORMATION = {
  twitter_username: "Twitter_username__c",
  presenter: "Presenter__c",
  sponsor: "Sponsor__c",
  vendor: "Vendor__c",
  staff: "Staff__c",
  first_time: "First_Time__c",
  board: "Board__c",
  registration_status: "Registration_status__c",
  mac: "MAC__c",
  // Mappings of stored feeds name these columns so.
  pc_intereset: "PC_Interest__c",
  walk_run_participat: "Walk_Run_Participant__c",
  registered_exec_track: "Registered_Exec_Track__c",
  do_not_list_on_roster: "Do_not_list_on_Roster__c",
  area_of_interest_badges: "Area_s_of_Interest_Badges__c",
  category: "Category__c",
} as const;

export const getGavrelotPeople = dataBy((feed) => {
  const relation = nameOf("informationRelation");
  const portal = nameOf("portalAccountField");
  // A subquery answers with a list, so each column reads its first record: `presenter` comes from
  // `records[0].Presenter__c` under the relation. A contact with nothing noted gets null in these
  // columns.
  const noted = Object.entries(INFORMATION).map(([column, field]) => [
    column,
    (record: object): unknown => get(record, `${relation}.records[0].${field}`) ?? null,
  ]);
  // The event filters the subquery and not the contacts themselves. Contacts with nothing noted
  // for the event are therefore returned too, and the outer condition drops only deleted ones.
  return ask(
    feed,
    {
      from: "Contact",
      select: [
        "Id",
        "FirstName",
        "LastName",
        "Email",
        "Account.Name",
        "Title",
        "Interest_Area_s__c",
        portal,
        `(SELECT ${Object.values(INFORMATION).join(", ")} FROM ${relation} WHERE RecordTypeId = '{{ eventId }}')`,
      ],
      where: "IsDeleted = false",
      orderBy: "Id",
    },
    rowsOf({
      event_external_id: "Id",
      first_name: "FirstName",
      last_name: "LastName",
      email: "Email",
      title: "Title",
      // A contact without an account gets null here instead of an absent value.
      organization_name: (record) => get(record, "Account.Name") ?? null,
      interest_areas: "Interest_Area_s__c",
      [tenantSetting("gavrelot", "portalAccountColumn")]: portal,
      ...Object.fromEntries(noted),
    }),
  );
});

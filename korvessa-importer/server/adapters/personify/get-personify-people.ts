import { dataFetcher, fetched, GAPS } from "korvessa-importer/server/adapters/common/data-fetcher";
import { getData, personifySettings } from "korvessa-importer/server/adapters/personify/helpers";
import { getDefaultFields } from "korvessa-importer/server/api/methods/data-feeds/helpers";
import { textOf } from "korvessa-utilities/common/operation";
import { omit } from "korvessa-vendor/lodash";

/** As the service writes them. */
const COLUMNS = [
  "CustomerID",
  "CustomerClassCode",
  "FirstName",
  "LastName",
  "CompanyName",
  "Title",
  "Address1",
  "Address2",
  "City",
  "State",
  "PostalCode",
  "Country",
  "Email",
  "PimaryPhone",
  "Core",
  "Days_Attending",
  "SubEvents",
  "Exhibitor_ID",
  "ShareData",
  "GripOptIn",
  "Bio",
  "Type",
  "Session_ID",
  "Speaker_ID",
  "IMAGE_ID",
  "Person_Disclosure",
];

/** What an attendee says of themselves under other names. */
const SAID_BY_ATTENDEE = ["First_Name", "Last_Name", "Company_Name", "EMail", "Country_Code"];

/** Who attends a meeting, with what is known of them as a speaker. The two share nothing but the e-mail address. */
export const getPersonifyPeople = dataFetcher(personifySettings, async ({ settings, afterDate, isTest }) => {
  const attendees = await getData(settings, "GetAttendees", isTest, afterDate);
  const speakers = await getData(settings, "GetSpeakers", isTest, afterDate);
  const speakersByEmail = new Map(speakers.map((speaker) => [textOf(speaker, "EMail"), speaker]));
  const people = attendees.map((attendee) => {
    const email = textOf(attendee, "Email");
    const speaker = email ? speakersByEmail.get(email) : undefined;
    return { ...getDefaultFields(COLUMNS), ...attendee, ...omit(speaker, SAID_BY_ATTENDEE) };
  });
  return { ...fetched(people), ...GAPS };
});

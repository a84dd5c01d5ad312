/*
 * Builds one list of people from two sources, read one after the other: the attendees, and the
 * speakers nested in the sessions. Both are brought to nearly the same columns, and `ribbons`
 * tells them apart.
 */
import { recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import {
  ATTENDEES,
  fuzionSettings,
  makeRequest,
  SESSIONS,
} from "korvessa-importer/server/adapters/freeman-fuzion/helpers";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { pick } from "korvessa-vendor/lodash";

const COLUMNS = ["first_name", "last_name", "title", "email", "phone_number", "mobile_number"];

/**
 * The personal details lie in `contact`. Where that is not an object, the record has just an id
 * and its ribbon.
 */
const toAttendee = ({ fuzion_attendee_id: id, contact }: Readonly<Fields>): Fields => ({
  id,
  ...pick(isFields(contact) ? contact : {}, COLUMNS, "company"),
  ribbons: "Attendee",
});

/**
 * An empty `company` also gives way to `organization`. `COLUMNS` must not contain `company`, or
 * the later `pick` could overwrite the result.
 */
const toSpeaker = (speaker: Readonly<Fields>): Fields => ({
  id: speaker["custom_speaker_id"],
  company: speaker["company"] || speaker["organization"],
  ...pick(speaker, COLUMNS, "disclosure_text"),
  ribbons: "Speaker",
});

/** Those who attend, and those who speak in the sessions: once for each. */
export const getFreemanFuzionPeople = dataFetcher(
  fuzionSettings,
  async ({ settings: dataFeedSettings, isTest }) => {
    const { jsonArray: attendees } = await makeRequest({ dataFeedSettings, path: ATTENDEES, isTest });
    const { jsonArray: sessions } = await makeRequest({ dataFeedSettings, path: SESSIONS, isTest });
    const speakers = sessions.flatMap((session) => recordsAt(session, "speakers"));
    // The second list keeps the records as they were received, for the raw data.
    return fetched([...attendees.map(toAttendee), ...speakers.map(toSpeaker)], [...attendees, ...speakers]);
  },
);

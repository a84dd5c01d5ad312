/*
 * Builds one record for each session of an event. Point types and topics are read whole and
 * indexed by id, while speakers and attendees are read for the event and grouped by session.
 * toRecord then joins all of these in memory, so that no session needs a request of its own.
 */
import { connectionOf, dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { formatted, readerFor } from "korvessa-importer/server/adapters/microsoft/api-wrappers/api";
import { microsoftSettings } from "korvessa-importer/server/adapters/microsoft/settings";
import type { Fields } from "korvessa-platform/ejson";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { INTEGRATION_FIELDS } from "korvessa-utilities/constants/data-feeds";
import { groupBy, keyBy, sumBy } from "korvessa-vendor/lodash";

/**
 * A session can refer to three point types, and its credits are the sum over these fields.
 */
const POINT_TYPES = ["_ams_pointtypeid1_value", "_ams_pointtypeid2_value", "_ams_pointtypeid3_value"];

/** An event's sessions, with those who speak and attend. */
export const getMicrosoftAgenda = dataFetcher(
  microsoftSettings,
  async ({ settings: { selectedEvent }, community }) => {
    const read = readerFor(community, connectionOf(community, INTEGRATION_FIELDS.MICROSOFT));
    // The reads run in turn: a token that the first one renews is stored before the next one looks
    // for it. Side by side, several could present the same refresh token.
    const pointTypes = keyBy(await read("ams_pointtypes"), "ams_pointtypeid");
    const topics = keyBy(await read("ams_eventsessiontopics"), "ams_eventsessiontopicid");
    const expand = ["ams_Presiderid", "ams_Venue", "ams_Room"];
    // The expanded records arrive as objects within the session, where toRecord reads their names.
    const sessions = await read("ams_eventsessions", { selectedEvent, expand });
    const speakers = groupBy(await read("ams_eventspeakers", { selectedEvent }), "_ams_eventsessionid_value");
    const attendees = groupBy(
      await read("ams_eventsessionattendees", { selectedEvent }),
      "_ams_eventsession_value",
    );

    // A session without speakers or attendees has no group, so rows falls back to an empty list
    // and the result is an empty text. Speakers c1 and c2 give "c1,c2".
    const idsIn = (rows: readonly Fields[] = [], field: string): string =>
      rows.map((row) => row[field]).join(",");
    const toRecord = (session: Fields): Fields => {
      // Made a text because it is also the key into both groups.
      const id = String(session["ams_eventsessionid"]);
      // A point type that is unset, unknown or without a number counts as 0: "1.5" and 2 add up to
      // 3.5. The presider's name and the free text are joined without a separator, so the text has
      // to bring its own, as ", chair" does after Ada.
      return {
        id,
        "Session Name": session["ams_name"],
        "Start Time": session["ams_startdate"],
        "End Time": session["ams_enddate"],
        Description: session["ams_sessiondescription"],
        "CEU Credits": sumBy(
          POINT_TYPES,
          (field) => Number(pointTypes[String(session[field])]?.["ams_points"]) || 0,
        ),
        Location: memberOf(session["ams_Venue"], "name"),
        Room: memberOf(session["ams_Room"], "ams_name"),
        VenueAndRoom: session["ams_venueandroom"],
        Topic: topics[String(session["_ams_topic_value"])]?.["ams_name"],
        Presider:
          (textOf(session["ams_Presiderid"], "fullname") ?? "") + (textOf(session, "ams_presidertext") ?? ""),
        "Session Type": formatted(session, "ams_sessiontype"),
        attendees_ids: idsIn(attendees[id], "_ams_sessionattendee_value"),
        speakers_ids: idsIn(speakers[id], "_ams_contactid_value"),
        "State Code": session["statecode"],
        "Status Code": session["statuscode"],
      };
    };
    return fetched(sessions.map(toRecord));
  },
);

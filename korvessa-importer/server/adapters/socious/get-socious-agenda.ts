import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { eventSettings, fetchOfEvent } from "korvessa-importer/server/adapters/socious/event-request";
import type { Fields } from "korvessa-platform/ejson";
import { textOf } from "korvessa-utilities/common/operation";
import { groupBy } from "korvessa-vendor/lodash";

/** The first that a speaker's role names decides. */
const ROLES = ["Submitter", "Presenter", "Co-author"];

const idsOf = (speakers: readonly Readonly<Fields>[]): unknown[] => speakers.map(({ userid }) => userid);

function toRecord(session: Readonly<Fields>, speakers: readonly Readonly<Fields>[]): Fields {
  const byRole = groupBy(speakers, (speaker) =>
    ROLES.find((role) => textOf(speaker, "role")?.includes(role)),
  );
  const roleColumns = ROLES.map((role) => [`${role} IDs`, byRole[role] ? idsOf(byRole[role]) : null]);
  return {
    "Session Title": session["sessiontitle"] || null,
    "Timeslot Start Time": session["timeslotstartdatetime"] || null,
    "Timeslot End Time": session["timeslotenddatetime"] || null,
    Track: session["trackname"] || null,
    Focus: session["i3"] || null,
    "Sub-Categorization": session["sessionsubcat"] || null,
    "Session Type": session["sessiontype"] || null,
    "Room Name": session["roomname"] || session["i6"] || null,
    "TimeSlot Name": session["timeslotname"] || null,
    "Short Description": session["sessiondesc"] || null,
    "All Speaker IDs": idsOf(speakers),
    ...Object.fromEntries(roleColumns),
  };
}

export const getSociousAgenda = dataFetcher(eventSettings, async ({ settings, afterDate }) => {
  const sessions = await fetchOfEvent(settings, "sessions", afterDate);
  const speakers = groupBy(await fetchOfEvent(settings, "speakers", afterDate), "sessionid");
  const records = sessions.map((session) => toRecord(session, speakers[String(session["sessionid"])] ?? []));
  // All speakers are known: a role without any has none.
  return { ...fetched(records), isGap: (column) => !column.endsWith(" IDs") };
});

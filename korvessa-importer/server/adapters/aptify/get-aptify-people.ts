import {
  aptifySettings,
  getAccessToken,
  getData,
  idsIn,
} from "korvessa-importer/server/adapters/aptify/helpers";
import { recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import type { Fields } from "korvessa-platform/ejson";
import { logPeopleImporter } from "korvessa-utilities/common/logs/importer";

const TRIAL_SIZE = 5;

/** Who attends the meetings, and who speaks there: once for each meeting. */
export const getAptifyPeople = dataFetcher(aptifySettings, async ({ settings, isTest }) => {
  const token = await getAccessToken(settings);
  const meetings = await getData(settings, token, "spGetCalendarOfEventsET__c");
  const meetingIds = idsIn(meetings.flat(), "MeetingID");
  const attendees: (string | number)[] = [];
  const speakers: (string | number)[] = [];
  for (const MeetingID of isTest ? meetingIds.slice(0, 1) : meetingIds) {
    const sets = await getData(settings, token, "spGetEventParticipantsET__c", { MeetingID });
    attendees.push(...idsIn(sets[0], "AttendeeID"));
    speakers.push(...idsIn(sets[1], "SpeakerID"));
  }

  async function readProfiles(ids: readonly (string | number)[], isSpeaker: boolean): Promise<Fields[]> {
    const profiles: Fields[] = [];
    for (const PersonID of isTest ? ids.slice(0, TRIAL_SIZE) : ids) {
      const sets = await getData(settings, token, "spGetRegistrantProfileET__c", { PersonID });
      const [profile] = recordsAt(sets, "0");
      if (profile) profiles.push({ ...profile, isSpeaker });
      else logPeopleImporter(`Aptify has no profile of the person ${PersonID}, who is left out`);
    }
    return profiles;
  }

  return fetched([...(await readProfiles(attendees, false)), ...(await readProfiles(speakers, true))]);
});

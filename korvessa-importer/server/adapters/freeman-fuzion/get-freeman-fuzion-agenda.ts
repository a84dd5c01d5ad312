/*
 * Turns the sessions of the platform into agenda records with a renamed id, a fixed choice of
 * columns and the ids of the speakers. Those ids are the `custom_speaker_id` values that the
 * people fetcher uses as `id`, so the two lists can be matched.
 */
import { recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { dataFetcher } from "korvessa-importer/server/adapters/common/data-fetcher";
import {
  fuzionSettings,
  makeRequest,
  SESSIONS,
} from "korvessa-importer/server/adapters/freeman-fuzion/helpers";
import { pick } from "korvessa-vendor/lodash";

const COLUMNS = [
  "description",
  "room_name",
  "session_start_timestamp",
  "session_end_timestamp",
  "session_name",
  "track",
];

export const getFreemanFuzionAgenda = dataFetcher(
  fuzionSettings,
  async ({ settings: dataFeedSettings, isTest }) => {
    const { jsonArray, rawData } = await makeRequest({ dataFeedSettings, path: SESSIONS, isTest });
    const sessions = jsonArray.map((session) => ({
      id: session["fuzion_session_id"],
      ...pick(session, COLUMNS),
      speakerIds: recordsAt(session, "speakers").map((speaker) => speaker["custom_speaker_id"]),
    }));
    // The raw data is passed on as `makeRequest` made it, from the sessions before this mapping.
    return { jsonArray: sessions, rawData };
  },
);

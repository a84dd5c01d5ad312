import {
  authorizedRequest,
  paginatedRequest,
} from "korvessa-importer/server/adapters/aventri/api-wrappers/api";
import {
  EPOCH,
  getAttendees,
  sessionIdOf,
} from "korvessa-importer/server/adapters/aventri/api-wrappers/get-attendees";
import {
  ensureArray,
  recordsAt,
  wrapDataFeedParagraph,
} from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { readEach } from "korvessa-importer/server/adapters/common/read-each";
import { pullObjectParam } from "korvessa-importer/server/api-utilities";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { AventriIntegrationSchema } from "korvessa-schema/models/communities/integrations/aventri";
import { textOf } from "korvessa-utilities/common/operation";
import { omit } from "korvessa-vendor/lodash";

/** Speakers are people of their own, whose numbers may be those of attendees. */
export const speakerIdOf = ({ speakerid }: Readonly<Fields>): string => `s-${String(speakerid)}`;

function toRecord(details: Readonly<Fields>): Fields {
  const { sessiondate, starttime, endtime, capacity } = details;
  const speakers = recordsAt(details, "speakers");
  const others = omit(details, "sessiondate", "sessionid", "sessionkey", "speakers", "starttime", "endtime");
  const fields = pullObjectParam(others, "eng");
  return {
    ...fields,
    capacity: Number(capacity) === 0 ? null : capacity,
    starttime: [sessiondate, starttime].join(""),
    ...(Boolean(endtime) && { endtime: [sessiondate, endtime].join("") }),
    descriptions: wrapDataFeedParagraph(textOf(fields, "descriptions")),
    "Speaker event external ids": speakers.length > 0 ? speakers.map(speakerIdOf).join(",") : null,
  };
}

/** The event's sessions, with those who speak there and those who are booked into them. */
export const getMeetings = dataFetcher(
  AventriIntegrationSchema,
  async ({ settings, importJob, community, afterDate = EPOCH }) => {
    const { jsonArray: attendees } = await getAttendees(importJob, community, EPOCH, { isTest: false });
    const booked = new Map<unknown, unknown[]>();
    for (const { attendeeid, eventsIds } of attendees)
      for (const id of ensureArray<unknown>(eventsIds))
        booked.set(id, [...(booked.get(id) ?? []), attendeeid]);

    const list = await paginatedRequest(settings, "Sessions", afterDate, false);
    let { token } = list;
    const records = await readEach(
      list.objects,
      async (session): Promise<Fields> => {
        const { sessionid, sessionkey, name } = session;
        const qs = {
          eventid: settings.eventId,
          sessionid: String(sessionid),
          sessionkey: String(sessionkey),
        };
        const answer = await authorizedRequest(settings, token, "ereg/getSession.json", { qs });
        const { response } = answer;
        token = answer.token;
        const externalId = sessionIdOf(session);
        return {
          ...toRecord(isFields(response) ? response : {}),
          externalId,
          "Accepted event external ids": (booked.get(externalId) ?? []).join(","),
          name,
        };
      },
      {
        idOf: sessionIdOf,
        list: async () => (await paginatedRequest(settings, "Sessions", afterDate, false)).objects,
      },
    );
    return fetched(records);
  },
);

import {
  authorizedRequest,
  type AventriSettings,
  paginatedRequest,
} from "korvessa-importer/server/adapters/aventri/api-wrappers/api";
import { recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { readEach } from "korvessa-importer/server/adapters/common/read-each";
import { pullObjectParam } from "korvessa-importer/server/api-utilities";
import { AventriIntegrationSchema } from "korvessa-schema/models/communities/integrations/aventri";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { omit } from "korvessa-vendor/lodash";

export const EPOCH = new Date(0);

/** A session by the id under which other records refer to it. */
export const sessionIdOf = ({ sessionid, sessionkey }: Readonly<Fields>): string =>
  [sessionid, sessionkey].join("");

/** What somebody has answered stands in a column by the question's id. */
const toRecord = (attendee: Readonly<Fields>): Fields => ({
  ...pullObjectParam(omit(attendee, "responses", "sessions"), "eng"),
  ...Object.fromEntries(
    recordsAt(attendee, "responses").map(({ fieldname, response }) => [
      fieldname,
      Array.isArray(response) ? response.join(",") : response,
    ]),
  ),
  externalId: attendee["attendeeid"],
  eventsIds: recordsAt(attendee, "sessions").map(sessionIdOf),
});

async function readAttendees(
  settings: AventriSettings,
  since: Date | string,
  isTest: boolean,
): Promise<Fields[]> {
  const list = await paginatedRequest(settings, "Attendees", since, isTest);
  let { token } = list;
  return readEach(
    list.objects,
    async ({ attendeeid }) => {
      const qs = { eventid: settings.eventId, attendeeid: String(attendeeid) };
      const answer = await authorizedRequest(settings, token, "ereg/getAttendee.json", { qs });
      const { response } = answer;
      token = answer.token;
      return { attendeeid, ...(isFields(response) && response) };
    },
    {
      idOf: ({ attendeeid }) => attendeeid,
      list: async () => (await paginatedRequest(settings, "Attendees", since, isTest)).objects,
    },
  );
}

/** Who has registered, with the sessions into which each is booked. */
export const getAttendees = dataFetcher(
  AventriIntegrationSchema,
  async ({ settings, afterDate = EPOCH, isTest }) => {
    const attendees = await readAttendees(settings, afterDate, isTest);
    return fetched(attendees.map(toRecord), attendees);
  },
);

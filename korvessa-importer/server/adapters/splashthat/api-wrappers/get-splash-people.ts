import { recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { connectionOf, dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { getEvent } from "korvessa-importer/server/adapters/splashthat/api-wrappers/get-event";
import { paginatedRequest } from "korvessa-importer/server/adapters/splashthat/api-wrappers/paginated-request";
import { splashApiHost } from "korvessa-importer/server/adapters/splashthat/constants";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { schema } from "korvessa-platform/schema/schema";
import { textOf } from "korvessa-utilities/common/operation";
import { INTEGRATION_FIELDS } from "korvessa-utilities/constants/data-feeds";
import { keyBy } from "korvessa-vendor/lodash";

/** A guest's contact, with what they have answered to the event's own questions. */
function toRecord(guest: Readonly<Fields>, questions: Readonly<Record<string, Fields>>): Fields {
  const { contact } = guest;
  const answers = recordsAt(guest, "answers").flatMap(({ question_id: id, answer }) => {
    const column = textOf(questions[String(id)], "column_name");
    return column ? [[column, answer]] : [];
  });
  return { ...(isFields(contact) && contact), ...Object.fromEntries(answers) };
}

export const getSplashPeople = dataFetcher(
  schema({ eventId: String }),
  async ({ settings: { eventId }, community, isTest }) => {
    const credentials = connectionOf(community, INTEGRATION_FIELDS.SPLASH_THAT);
    const options = { url: `${splashApiHost()}/groupcontacts`, qs: { event_id: eventId } };
    const guests = await paginatedRequest(community._id, credentials, options, "GET", isTest);
    const event = await getEvent(community._id, credentials, eventId);
    const questions = recordsAt(event, "data.event_setting.custom_questions").filter(
      (question) => question["custom_question_id"],
    );
    const questionsById = keyBy(questions, "custom_question_id");
    return fetched(
      guests.map((guest) => toRecord(guest, questionsById)),
      guests,
    );
  },
);

/*
 * Writes the moment of somebody's first sign-in to Aventri as two answers, a date and a time, in
 * the community's time zone. It first reads the attendee, because the answers already there decide
 * whether anything is written, and because that read also yields the token which the update sends
 * along. Errors are not caught here, so a missing setting, a failed request or a refusal reaches
 * the caller.
 */
import { ensureArray, fetchJson } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { connectionOf } from "korvessa-importer/server/adapters/common/data-fetcher";
import { authorizedRequest, urlOf } from "korvessa-importer/server/adapters/aventri/api-wrappers/api";
import { findCommunity, outsideIdIn, type SyncParams } from "korvessa-importer/server/webhooks/records";
import moment from "korvessa-utilities/common/dates";
import { memberOf, textOf } from "korvessa-utilities/common/operation";

/** What an attendee has answered to the registration's questions, by their ids. */
function answersIn(attendee: unknown): ReadonlyMap<string, string> {
  // The responses may come as an array or as an object whose values are the entries.
  // Object(undefined) is an empty object, so an attendee without responses gives an empty map.
  const responses = memberOf(attendee, "responses");
  const list = Array.isArray(responses) ? responses : Object.values(Object(responses));
  return new Map(
    list.map((each): [string, string] => [
      String(memberOf(each, "fieldname")),
      ensureArray<unknown>(memberOf(each, "response")).join(", "),
    ]),
  );
}

/** Tells when somebody has signed in first, as answers to two questions of the registration. Given answers stay. */
export async function syncAventriPeople({ communityId, document }: SyncParams): Promise<void> {
  const community = findCommunity({ communityId });
  const settings = connectionOf(community, "aventriIntegration");
  const { eventId, loginDateQuestionId, loginTimeQuestionId } = settings;
  // All three are checked before the first request, as both the read and the update depend on
  // them.
  if (!eventId || !loginDateQuestionId || !loginTimeQuestionId)
    throw new Error("Missing parameters on Aventri connector");
  const attendeeid = outsideIdIn(document);
  const { response, token } = await authorizedRequest(
    settings,
    undefined,
    "ereg/getAttendee.json",
    { qs: { eventid: eventId, attendeeid } },
    "GET",
    communityId,
  );
  const answers = answersIn(response);
  // One of the two being answered is enough to leave both alone. An empty answer counts as none.
  if (answers.get(loginDateQuestionId) || answers.get(loginTimeQuestionId)) return;

  // The zone can move the day: 22:30 UTC on 1 May is sent for Europe/Berlin as 2 May and 00:30:00.
  const signedInAt = moment(new Date(String(memberOf(memberOf(document, "membership"), "firstSignedInAt"))));
  const [date, time] = signedInAt
    .tz(community.timeZone ?? "UTC")
    .format("YYYY-MM-DD HH:mm:ss")
    .split(" ");
  const answer = await fetchJson(
    {
      url: urlOf("ereg/updateAttendeeInfoResponses.json"),
      headers: { Accept: "application/json", "Content-Type": "application/x-www-form-urlencoded" },
      form: {
        accesstoken: token,
        attendeeid,
        "responses[0][questionid]": loginDateQuestionId,
        "responses[0][response]": date,
        "responses[1][questionid]": loginTimeQuestionId,
        "responses[1][response]": time,
      },
      communityId,
    },
    "PUT",
  );
  // A refusal can stand in the body of an answer that fetchJson has returned normally, so it has
  // to be looked for.
  const refusal = textOf(memberOf(answer, "error"), "responseerror");
  if (refusal) throw new Error(refusal);
}

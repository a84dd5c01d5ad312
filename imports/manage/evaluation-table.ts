import { getCollection } from "korvessa-platform/collection/registry";
import { questionIn } from "korvessa-collections/collections/surveys/helpers/fold";
import { entriesOf } from "korvessa-collections/collections/surveys/helpers/texts";
import { countSummary } from "korvessa-collections/collections/surveys/follow-answers";
import type Community from "korvessa-collections/models/communities/community";
import type Survey from "korvessa-collections/models/survey";
import { csvLineFor } from "korvessa-utilities/common/csv";
import moment from "korvessa-utilities/common/dates";
import { ATTRIBUTE_TYPE_RATING } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { partition, sortBy } from "korvessa-vendor/lodash";

const { SURVEYS_ANSWERS, SURVEYS_INSTANCES } = COLLECTIONS_NAMES;

/** What a cell holds in a table program: beyond that the rest would stand in other rows. */
const MOST_SIGNS = 32_000;
const MOST_LINES = 250;

/**
 * Where a comma is part of numbers, table programs part cells at semicolons and lines, also inside of quotation marks:
 * what begins there must not be a formula either.
 */
const harmless = (text: string): string => text.replaceAll(/([;\t\r\n]\s*)(?=[=+\-@])/g, "$1'");

/** Texts below each other, in as few cells as hold them. */
function inCells(texts: readonly string[]): string[] {
  const cells: string[][] = [[]];
  let length = 0;
  for (const text of texts) {
    const last = cells.at(-1) ?? [];
    length += text.length + 2;
    if (last.length > 0 && (length > MOST_SIGNS || last.length === MOST_LINES)) {
      cells.push([text]);
      length = text.length + 2;
    } else last.push(text);
  }
  return cells.map((lines) => harmless(lines.join("\n")));
}

/** How the sessions of an event were rated: a line for each, with what was written in its last cells. */
export function* evaluationTable(
  { timeZone = "UTC" }: Community,
  evaluation: Survey,
  language?: string,
): Generator<string> {
  const toLine = csvLineFor(language);
  const { _id: surveyId, communityId } = evaluation;
  const [ratings, texts] = partition(
    evaluation.getAttributes(),
    ({ type }) => type === ATTRIBUTE_TYPE_RATING,
  );
  const labels = [...ratings, ...texts].map(({ label }) => label);
  yield toLine(["Session", "Beginning", "Speakers", "Answers", ...labels]);

  const instances = getCollection(SURVEYS_INSTANCES).find({ surveyId, communityId }).fetch();
  const rated = instances.flatMap((instance) => {
    const session = instance.getMeeting();
    return session ? [{ instance, session }] : [];
  });
  for (const { instance, session } of sortBy(rated, ["session.startsAt", "session.name"])) {
    const { _id: surveyInstanceId } = instance;
    const summary = countSummary(instance);
    const averageOf = (name = ""): unknown => {
      const { average, answersCount } = questionIn(summary, name);
      return answersCount ? Math.round(Number(average) * 100) / 100 : "";
    };
    const speakers = session.getSpeakersProfiles().map((profile) => profile.getFullName());
    const written = texts.flatMap(({ name = "" }) => entriesOf(questionIn(summary, name)));
    yield toLine([
      harmless(session.name ?? ""),
      session.startsAt && moment(session.startsAt).tz(timeZone).format("YYYY-MM-DD HH:mm"),
      harmless(speakers.join(", ")),
      getCollection(SURVEYS_ANSWERS).find({ surveyInstanceId, communityId, removedAt: null }).count(),
      ...ratings.map(({ name }) => averageOf(name)),
      ...inCells(written.map(({ text }) => text.replaceAll(/\s+/g, " "))),
    ]);
  }
}

/*
 * Checks the CSV lines that evaluationTable makes from stored ratings. It builds an event with two
 * sessions, opens them for rating, answers for one of them and compares the lines exactly.
 * Afterwards it adds long answers to the same session, to see how an overfull cell is divided.
 */
import { evaluationTable } from "imports/manage/evaluation-table";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { evaluateSessions, findEvaluation } from "korvessa-collections/collections/surveys/evaluation";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { range } from "korvessa-vendor/lodash";
import { expect, test } from "vitest";

test("a table has a line for each session, and nothing in it is run as a formula", () => {
  const { communityId, ann, as } = testEvent([]);
  const startsAt = new Date("2026-05-04T07:00:00Z");
  const meeting = { communityId, startsAt, duration: 30, _peopleRoles: as({ [ann]: ROLES_KEYS.SPEAKER }) };
  const meetings = getCollection("meetings");
  // Only the id of the first session is kept: "=Ferries" gets the ratings, and "Kelp" shows the
  // line of a session without any.
  const [talk] = ["=Ferries", "Kelp"].map((name) => meetings.insert({ ...meeting, name }, {}));
  evaluateSessions(communityId);
  const instances = getCollection("surveys-instances");
  const surveyInstanceId = instances.findOne({ entityId: talk, type: "evaluation" })?._id ?? "";
  // A new random person for each call, so that the answers count as those of different members.
  const rate = (answersByAttributeKey: Record<string, unknown>) =>
    instances.answer({ communityId, surveyInstanceId, personId: randomId(), answersByAttributeKey });
  rate({ sessionContentRate: 5, sessionFeedback: { text: "Fine;\n=1+1" } });
  rate({ sessionContentRate: 4, sessionFeedback: { text: '=HYPERLINK("x")' } });
  // Has no text, so it counts in the average, (5 + 4 + 4) / 3 = 4.33, but adds no line to the
  // written answers.
  rate({ sessionContentRate: 4 });

  const community = getCollection("communities").findOne(communityId) ?? expect.fail();
  const evaluation = findEvaluation(communityId) ?? expect.fail();
  const [head, ...lines] = evaluationTable(community, evaluation);
  expect(head).toMatch(/^Session,Beginning,Speakers,Answers,How would you rate the content/);
  // An apostrophe stands before each "=" that begins a name, an answer or a line within one. The
  // line break inside the first answer has become a space, so that a break in the cell separates
  // two answers.
  expect(lines).toEqual([
    `'=Ferries,2026-05-04 09:00,Ann Test,3,4.33,,,"Fine; '=1+1\n'=HYPERLINK(""x"")"\r\n`,
    "Kelp,2026-05-04 09:00,Ann Test,0,,,,\r\n",
  ]);

  // More than a cell of a table program holds.
  for (const number of range(10)) rate({ sessionFeedback: { text: `${number}`.repeat(4000) } });
  // Ten texts of 4000 characters make 40,000. The pattern wants the cell to end after the whole
  // answer of sixes and the next to begin with the sevens, so no answer is cut in two.
  const [, long = ""] = evaluationTable(community, evaluation);
  expect(/6{4000}","7{4000}\n/.test(long)).toBe(true);
});

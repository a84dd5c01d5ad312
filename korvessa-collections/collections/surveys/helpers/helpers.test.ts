/*
 * Checks that results built from a whole list of answers agree with results that are changed one
 * answer at a time. A table of cases takes choices, ratings, a word cloud and a list of texts
 * through the same steps: build from all answers, take out the first, then take out more than
 * there are. A second test has one person give the same text twice. Both use the same sample
 * questions and one helper that puts a value under its question's name.
 */
import {
  addAnswerToSummary,
  type Question,
  removeAnswerFromSummary,
  resetAnswersSummary,
} from "korvessa-collections/collections/surveys/helpers";
import { expect, test } from "vitest";

const choice: Question = { name: "lunch", type: "Labels" };
const rating: Question = { name: "talk", type: "Rating" };
const list: Question = { name: "ask", type: "String", resultType: "LIST" };
/**
 * Plain objects inherit something under this name, so a lookup that does not check for own
 * properties would find a function instead of no results.
 */
const cloud: Question = { name: "constructor", type: "String", resultType: "WORDCLOUD" };
const by = (personId: string, answer: unknown, question: Question) => ({
  personId,
  answersByAttributeKey: { [question.name ?? ""]: answer },
});

test.each<[string, Question, unknown[], object]>([
  [
    "choices have shares",
    choice,
    [["soup", "salad"], ["soup"], "constructor"],
    {
      answersCount: 4,
      soup: { count: 2, percentage: 50 },
      salad: { count: 1, percentage: 25 },
      constructor: { count: 1, percentage: 25 },
    },
  ],
  [
    "ratings have an average",
    rating,
    [4, "5", 4, "good"],
    { answersCount: 4, rateCount: { 4: 2, 5: 1 }, total: 13, average: 3.25 },
  ],
  [
    "words count once for each answer, whatever they are",
    cloud,
    [{ text: "Fun, fun! Constructor" }, { text: ["So much FUN", "__proto__"] }],
    { answersCount: 2, wordCount: { fun: 2, constructor: 1, so: 1, much: 1, proto: 1 } },
  ],
  [
    "texts that others agree with come first",
    list,
    [{ text: "Why?" }, { text: "How?", peopleIdsUpVoted: ["cem"] }],
    {
      answersCount: 2,
      answers: [expect.objectContaining({ text: "How?", upVotesCount: 1 }), expect.anything()],
    },
  ],
])("%s", (_, question, answers, expected) => {
  const given = answers.map((answer, index) => by(`p${index}`, answer, question));
  const summary = resetAnswersSummary([question], given);
  expect(summary[question.name ?? ""]).toEqual(expected);

  // Taking an answer out leaves what the others make; nothing falls below 0.
  const [first, ...others] = given;
  if (!first) throw new Error("There is no answer");
  const without = removeAnswerFromSummary(summary, [question], first);
  const left = resetAnswersSummary([question], others);
  expect(without).toMatchObject(left);
  // The first answer goes twice, so two given answers see three removals. The count must stop at 0
  // and not reach -1, which the search for a minus sign would show.
  const empty = [first, ...given].reduce(
    (each, answer) => removeAnswerFromSummary(each, [question], answer),
    summary,
  );
  expect(empty[question.name ?? ""]).toMatchObject({ answersCount: 0 });
  expect(JSON.stringify(empty)).not.toContain("-");
});

test("who writes the same again has one entry, with the votes of both", () => {
  const [one, other] = [
    by("ada", { text: "Why?", peopleIdsUpVoted: ["bob"] }, list),
    by("ada", { text: "Why?", peopleIdsUpVoted: ["cem"] }, list),
  ];
  const summary = resetAnswersSummary([list], [one, other]);
  // Adding puts the entry with cem in place of the one with bob; the pass for votes then unites
  // [cem] with [bob]. toEqual ignores isHidden, which is undefined here.
  const entry = { text: "Why?", personId: "ada", peopleIdsUpVoted: ["cem", "bob"], upVotesCount: 2 };
  expect(summary["ask"]).toEqual({ answersCount: 2, answers: [entry] });
  // Nothing stands under "lunch" in this answer, so no folder runs.
  expect(addAnswerToSummary(summary, [choice], one)).toEqual(summary);
});

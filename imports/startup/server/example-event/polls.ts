/*
 * Gives the session that is on now a poll with votes, and fills its questions to the speakers. The
 * meeting is found by name, and its id goes into place, the key under which the session's survey
 * instances are found. The instance for questions has to be there already. The poll is created,
 * assigned and answered here in that order, because each step needs what the one before has
 * stored.
 */
import { LIVE_SESSION } from "imports/startup/server/example-event/programme";
import { getCollection } from "korvessa-platform/collection/registry";
import { ATTRIBUTE_TYPE_LABELS } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SURVEY_CHART_TYPES, SURVEY_RESULT_TYPES, SURVEY_TYPES } from "korvessa-utilities/constants/surveys";

const { MEETINGS, SURVEYS, SURVEYS_INSTANCES } = COLLECTIONS_NAMES;

/** What the audience of the session is asked that is on now, with the votes so far. */
const QUESTION = "What should come to the old quay first?";
/**
 * Six votes, split 3, 2 and 1, which makes a half, a third and a sixth of the pie. The names also
 * serve to find the stored labels again, so they have to differ from each other.
 */
const CHOICES = [
  { name: "Benches and trees", color: "#2f7f6b", voters: ["Amara Diallo", "Kenji Mori", "Nora Benali"] },
  { name: "A place to swim", color: "#e0a030", voters: ["Luca Bianchi", "Emily Clarke"] },
  { name: "The night ferry", color: "#b4451f", voters: ["Julia Schmidt"] },
];

/** What was written to the speakers: who has asked, and who would like to know it too. */
const QUESTIONS = [
  { from: "Kenji Mori", text: "Who pays for the cranes to stay?", liked: ["Nora Benali", "Luca Bianchi"] },
  { from: "Emily Clarke", text: "How long did the forty neighbours take?", liked: [] },
];

/** Lets the session that is on now ask its audience something. */
export function writePolls(communityId: string, people: ReadonlyMap<string, string>): void {
  const [surveys, instances] = [getCollection(SURVEYS), getCollection(SURVEYS_INSTANCES)];
  const entityId = getCollection(MEETINGS).findOne({ communityId, name: LIVE_SESSION })?._id;
  if (!entityId) return;
  const place = { communityId, entityId, entityCollectionName: MEETINGS };
  // Read before the poll is assigned. Afterwards the same query would match the poll too, and the
  // first hit could be the wrong instance.
  const [questions] = instances.find(place).fetch();

  const { insertedId: surveyId = "" } = surveys.upsertSurvey(null, {
    communityId,
    survey: { name: "The old quay", type: SURVEY_TYPES.POLL, callToActionLabel: "Vote" },
    attributes: [
      {
        label: QUESTION,
        type: ATTRIBUTE_TYPE_LABELS,
        chartType: SURVEY_CHART_TYPES.PIE_CHART,
        resultType: SURVEY_RESULT_TYPES.PERCENTAGE,
      },
    ],
    labelsByAttribute: { 0: CHOICES.map(({ name, color }) => ({ name, color })) },
  });
  surveys.assignToEntity({ ...place, surveysIds: [surveyId] });
  const poll = instances.findOne({ ...place, surveyId });
  const [question] = surveys.findOne(surveyId)?.getAttributes() ?? [];
  // A vote is stored by the id of its label, so the saved labels are read back and matched by
  // name. Those that do not match give an empty array, which flatMap drops, and one id is left.
  const labels = question?.getLabelSetLabels() ?? [];
  for (const { name, voters } of CHOICES)
    for (const voter of voters)
      instances.answer({
        communityId,
        surveyInstanceId: poll?._id ?? "",
        personId: people.get(voter) ?? "",
        answersByAttributeKey: {
          [question?.name ?? ""]: labels.flatMap((label) => (label.name === name ? label._id : [])),
        },
      });
  // The question for all comes before those to the speakers.
  if (poll) instances.move(poll._id, poll._id, 0);

  const questionName = questions?.getSurvey()?.getAttributes()[0]?.name ?? "";
  for (const { from, text, liked } of QUESTIONS) {
    if (!questions) break;
    const personId = people.get(from) ?? "";
    // Names the person who asked. It stays the same for an up-vote, where callerPersonId says who
    // likes the question.
    const written = { communityId, surveyInstanceId: questions._id, personId };
    instances.answer({ ...written, answersByAttributeKey: { [questionName]: { text } } });
    for (const each of liked)
      instances.toggleUpVote({
        ...written,
        questionName,
        answerText: text,
        callerPersonId: people.get(each),
      });
  }
}

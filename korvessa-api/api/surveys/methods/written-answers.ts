/*
 * Lets participants remove, agree with or hide a single free-text answer. The three methods share
 * one path: the arguments name the answer, a helper checks that the caller can see the survey and
 * adds who is calling, and the collection of instances carries out the change. Whether the caller
 * may moderate is not decided here, so the collection needs the caller's id along with the
 * author's.
 */
import type { WrittenAnswer } from "korvessa-collections/collections/surveys/moderation";
import { requireReadable } from "korvessa-api/api/surveys/methods/readable";
import { scoped } from "korvessa-api/utils/methods";
import { forMembers } from "korvessa-api/utils/methods/authorizable";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * An answer is named by instance, question, author and text together. The text stays untrimmed, so
 * outer spaces arrive as they were sent.
 */
const writtenAnswerSchema = schema({
  surveyInstanceId: Id,
  questionName: String,
  answerText: { type: String, trim: false },
  /** Who has written it. */
  personId: Id,
}).extend(scopedSchema);

const visibilitySchema = writtenAnswerSchema.extend(schema({ isHidden: Boolean }));

type Given = DocumentOf<typeof writtenAnswerSchema>;

/**
 * Throws for a survey the caller cannot see, before the collection is reached. The community and
 * the caller come from the call itself, not from the arguments.
 */
function writtenAnswer(call: MethodInvocation, given: Given): WrittenAnswer {
  const { surveyInstanceId, questionName, answerText, personId } = given;
  requireReadable(call, surveyInstanceId);
  // Two people are involved: personId in the result is the author of the text, so the caller's own
  // id is renamed to keep them apart.
  const { communityId, personId: callerPersonId } = participant(call);
  return { surveyInstanceId, questionName, answerText, personId, communityId, callerPersonId };
}

const instances = () => getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES);

/** Moderators take away what somebody has written. */
export const removeByQuestionAnswer = new ValidatedMethod<Given, void>({
  name: "surveys/surveysAnswer#removeByQuestionAnswer",
  schema: writtenAnswerSchema,
  isCleaned: true,
  authorizable: forMembers,
  mixins: [scoped],
  run(given) {
    if (!this.isSimulation) instances().removeWrittenAnswer(writtenAnswer(this, given));
  },
});

/** Everybody who sees the results agrees with what somebody has written, or no longer. */
export const toggleUpVoteByQuestionAnswer = new ValidatedMethod<Given, void>({
  name: "surveys/surveysAnswer#toggleUpVoteByQuestionAnswer",
  schema: writtenAnswerSchema,
  isCleaned: true,
  isToggle: true,
  authorizable: forMembers,
  mixins: [scoped],
  // The same call gives a vote and takes it back, so sending it twice ends where it began.
  run(given) {
    if (!this.isSimulation) instances().toggleUpVote(writtenAnswer(this, given));
  },
});

/** Moderators hide what somebody has written from the others, or show it again. */
export const changeVisibilityByQuestionAnswer = new ValidatedMethod<
  DocumentOf<typeof visibilitySchema>,
  void
>({
  name: "surveys/surveysAnswer#changeVisibilityByQuestionAnswer",
  schema: visibilitySchema,
  isCleaned: true,
  authorizable: forMembers,
  mixins: [scoped],
  // The flag is split off because the helper builds its result from the naming fields alone, and
  // is added again afterwards. It states the wanted result, so a repeated call does not flip it
  // back.
  run({ isHidden, ...given }) {
    if (!this.isSimulation) instances().changeVisibility({ ...writtenAnswer(this, given), isHidden });
  },
});

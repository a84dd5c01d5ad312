/*
 * Lets somebody remove, hide or agree with one written text in the stored answers of its author.
 * The three exported operations differ in the right they ask for and in a function that maps the
 * old value of the question to the new one. A shared routine checks the right, finds each answer
 * of the author that contains the text, and applies that function. It then writes the remaining
 * answers back or removes the document.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { asList, ownValue } from "korvessa-collections/collections/surveys/helpers/fold";
import { textsIn } from "korvessa-collections/collections/surveys/helpers/texts";
import type SurveyInstance from "korvessa-collections/models/survey-instance";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";
import { difference, omit, union } from "korvessa-vendor/lodash";

/** Something that somebody has written in answer to a question, and who does something with it. */
export type WrittenAnswer = Readonly<{
  communityId: string;
  surveyInstanceId: string;
  questionName: string;
  answerText: string;
  /** Who has written it. */
  personId: string;
  callerPersonId: string | undefined;
}>;

export const removeWrittenAnswer = (written: WrittenAnswer): void =>
  change(written, "canEditResults", ({ text, ...answer }) => {
    // One answer can hold several texts: ["Why?", "How?"] without "Why?" keeps ["How?"]. With none
    // left, undefined tells the shared routine to drop the question from the answer.
    const others = asList(text).filter((each) => each !== written.answerText);
    return others.length > 0 ? { ...answer, text: others } : undefined;
  });

/**
 * The flag belongs to the whole value under the question, so other texts in the same value are
 * hidden or shown with it.
 */
export const changeVisibility = (written: WrittenAnswer & Readonly<{ isHidden: boolean }>): void =>
  change(written, "canEditResults", (answer) => ({ ...answer, isHidden: written.isHidden }));

/** Agrees with what somebody has written, or no longer. */
export const toggleUpVote = (written: WrittenAnswer): void =>
  change(written, "canSeeResults", (answer, all) => {
    const votesIn = ({ peopleIdsUpVoted }: Readonly<Fields>) => asList(peopleIdsUpVoted);
    const own = [written.callerPersonId];
    // One decision holds for all answers with this text. If the caller's vote is in one of two, it
    // goes from both; toggling each by itself would just move it from one to the other.
    const combine = all.flatMap(votesIn).includes(written.callerPersonId) ? difference : union;
    return { ...answer, peopleIdsUpVoted: combine(votesIn(answer), own) };
  });

/** Changes the text wherever its author has given it. An answer of which nothing is left goes. */
function change(
  { communityId, surveyInstanceId, questionName, answerText, personId, callerPersonId }: WrittenAnswer,
  right: keyof Pick<SurveyInstance, "canEditResults" | "canSeeResults">,
  changed: (answer: Readonly<Fields>, all: readonly Fields[]) => Fields | undefined,
): void {
  atomic(() => {
    const instances = getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES);
    // An unknown instance, a missing right and an evaluation end in the same error, so the caller
    // cannot tell them apart.
    const instance = instances.findOne({ _id: surveyInstanceId, communityId });
    // Whoever may try out names here would learn who has written something.
    if (!instance?.[right](callerPersonId) || instance.isEvaluation())
      throw new MethodError(NOT_ALLOWED_ERROR, "The operation is not authorized.");
    const answers = getCollection(COLLECTIONS_NAMES.SURVEYS_ANSWERS);
    const given = answers.find({ surveyInstanceId, communityId, personId }).fetch();
    const meant = given.flatMap(({ _id, answersByAttributeKey }) => {
      const present = ownValue(answersByAttributeKey, questionName);
      const isMeant = isFields(present) && textsIn(present).includes(answerText);
      return isMeant ? { _id, present, others: omit(answersByAttributeKey, [questionName]) } : [];
    });
    // Collected before the first write, so each change is worked out from the same earlier state.
    const all = meant.map(({ present }) => present);
    for (const { _id, present, others } of meant) {
      const value = changed(present, all);
      // The $set below replaces the whole map, so the answers to other questions must be carried
      // along or they would be lost.
      const answersByAttributeKey = value ? { ...others, [questionName]: value } : others;
      if (Object.keys(answersByAttributeKey).length === 0) answers.remove({ _id, communityId });
      else answers.update(_id, { $set: { answersByAttributeKey } }, { communityId });
    }
  });
}

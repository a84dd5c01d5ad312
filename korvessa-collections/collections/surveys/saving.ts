import type { Collection } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { UpdateResult } from "korvessa-platform/collection/table";
import { atomic } from "korvessa-platform/collection/tables";
import type { Fields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import {
  createSurveyMultiChoiceQuestion,
  createSurveyQuestion,
  createSurveyQuestionChoice,
} from "korvessa-collections/collections/communities/data-creators/defaults/surveys/surveys";
import { asList, ownValue } from "korvessa-collections/collections/surveys/helpers/fold";
import type Attribute from "korvessa-collections/models/profiles/attribute";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isEqual, omit, omitBy, pick, sortBy } from "korvessa-vendor/lodash";

const { LABELS, LABEL_SETS, PROFILES_ATTRIBUTES, SURVEYS, SURVEYS_ANSWERS } = COLLECTIONS_NAMES;

/** A survey as its editor sends it. What has no id yet is new. */
export type EditedSurvey = Readonly<{
  communityId: string;
  survey: Readonly<Fields>;
  /** The questions. */
  attributes?: readonly Readonly<Fields>[];
  /** The choices that each question offers, by its id, or by its place when it is new. */
  labelsByAttribute?: Readonly<Fields>;
}>;

type Saved = UpdateResult & Readonly<{ _id: string }>;
type Owner = Readonly<{ communityId: string; collectionName?: string }>;

const STAMPS = ["_id", "createdAt", "updatedAt"];
/** An editor that was open for a while knows only how many there were. */
const COUNTS = ["entityCount", "answersCount", "attributesIds"];

/** Changes a document of the owner, or inserts it. An id that somebody else's document has is refused. */
function save(
  collection: Collection,
  _id: string | undefined,
  owner: Owner,
  given: Readonly<Fields>,
  onlyWhenNew: Readonly<Fields> = {},
): Saved {
  const fields = omitBy(omit(given, STAMPS), (value) => value === undefined);
  const present = _id && collection.table.count({ selector: { _id, ...owner } }) > 0;
  if (present) return { _id, numberAffected: collection.update({ _id, ...owner }, { $set: fields }, owner) };
  const insertedId = collection.insert({ ...onlyWhenNew, ...fields, ...owner, ...(_id && { _id }) });
  return { _id: insertedId, insertedId, numberAffected: 1 };
}

/** What decides how the answers to a question are counted. */
const countingOf = (question: Attribute) => ({
  ...pick(question, ["resultType", "chartType"]),
  choices: question.getLabelSetLabelsIds().toSorted(),
});

/** Saves a survey with its questions and their choices. Its results are counted anew when they count otherwise now. */
export function upsertSurvey(
  surveyId: string | null | undefined,
  { communityId, survey, attributes = [], labelsByAttribute = {} }: EditedSurvey,
): UpdateResult & Readonly<{ attributes: UpdateResult[] }> {
  return atomic(() => {
    const surveys = getCollection(SURVEYS);
    const before = surveyId ? surveys.findOne({ _id: surveyId, communityId }) : undefined;
    const countedBefore = new Map(
      before?.getAttributes().map((question) => [question._id, countingOf(question)]),
    );

    const { _id, ...result } = save(surveys, surveyId ?? undefined, { communityId }, omit(survey, COUNTS));
    const name = surveys.findOne(_id)?.name ?? "Survey";
    const questions = attributes.map((question, index) => {
      const choices = asList(ownValue(labelsByAttribute, textOf(question, "_id") ?? String(index)));
      const labelSetId = choices.length > 0 ? saveChoices(choices, { communityId, name }) : undefined;
      return saveQuestion({ ...question, communityId, surveyId: _id, labelSetId });
    });
    surveys.update(
      _id,
      { $set: { attributesIds: questions.map((question) => question._id) } },
      { communityId },
    );

    const after = surveys.findOne(_id);
    const countsOtherwise = after?.getAttributes().some((question) => {
      const counted = countedBefore.get(question._id);
      return counted && !isEqual(counted, countingOf(question));
    });
    if (before && (before.type !== after?.type || countsOtherwise))
      surveys.resetSummaries({ surveyId: _id, communityId });
    return { ...result, attributes: questions.map((question) => omit(question, "_id")) };
  });
}

function saveQuestion(
  question: Readonly<Fields & { communityId: string; surveyId: string; labelSetId: string | undefined }>,
): Saved {
  const { communityId, labelSetId } = question;
  const attributes = getCollection(PROFILES_ATTRIBUTES);
  const owner = { communityId, collectionName: SURVEYS_ANSWERS };
  // Answers are kept under the question's name, also those that are labels.
  const named = { name: textOf(question, "label") || "question" };
  const saved = save(attributes, textOf(question, "_id"), owner, createSurveyQuestion(question), named);
  // Earlier versions have left questions such as "???" without a name: nobody could answer them.
  const nameless = { _id: saved._id, communityId, name: { $in: [null, ""] } };
  attributes.update(nameless, { $set: { name: saved._id } }, { communityId });
  if (!labelSetId && !saved.insertedId)
    attributes.update(saved._id, { $unset: { labelSetId: "" } }, { communityId });
  return saved;
}

/** Saves the choices of a question, in their order, and removes those that it no longer offers. Answers their set. */
function saveChoices(
  choices: readonly unknown[],
  { communityId, name }: Readonly<{ communityId: string; name: string }>,
): string {
  const owner = { communityId, collectionName: SURVEYS_ANSWERS };
  const [known] = choices.flatMap((choice) => textOf(choice, "labelSetId") ?? []);
  const labelSet = createSurveyMultiChoiceQuestion({ name, communityId });
  const { _id: labelSetId } = save(getCollection(LABEL_SETS), known, owner, labelSet);
  const labels = getCollection(LABELS);
  const ids = choices.map((choice, position) => {
    const fields = { name: textOf(choice, "name"), color: textOf(choice, "color"), position };
    const label = createSurveyQuestionChoice({ ...fields, labelSetId, communityId });
    return save(labels, textOf(choice, "_id"), owner, label)._id;
  });
  labels.remove({ labelSetId, ...owner, _id: { $nin: ids } }, { communityId });
  return labelSetId;
}

/** What a copy does not take over. */
const OWN_FIELDS = [...STAMPS, ...COUNTS, "entityCollectionName", "labelSetId", "surveyId", "usedCount"];

/** A new survey with new questions and choices, which say the same. */
export function duplicateSurvey({
  surveyId: _id,
  communityId,
}: Readonly<{ surveyId: string; communityId: string }>): ReturnType<typeof upsertSurvey> {
  const survey = getCollection(SURVEYS).findOne({ _id, communityId });
  if (!survey)
    throw new MethodError(400, "Cannot duplicate as the survey provided doesn't exist", [
      { surveyId: "surveyId" },
    ]);
  const questions = survey.getAttributes();
  const choices = questions.map((question) =>
    sortBy(question.getLabelSetLabels(), "position").map((label) => omit(label, OWN_FIELDS)),
  );
  return upsertSurvey(null, {
    communityId,
    survey: { ...omit(survey, OWN_FIELDS), name: `Copy of "${survey.name ?? ""}"` },
    attributes: questions.map((question) => omit(question, OWN_FIELDS)),
    labelsByAttribute: Object.fromEntries(choices.entries()),
  });
}

/*
 * Translates between stored polls and the values of the poll form. toSurveyValues copies the
 * records into plain values, validateSurvey names what is missing from them, and toUpsert builds
 * what the server receives. Several questions may be stored but one is open at a time:
 * editAttributeIndex says which, and must be the same on the way in and on the way out, or the
 * edits would land on another question.
 */
import type Attribute from "korvessa-collections/models/profiles/attribute";
import type Survey from "korvessa-collections/models/survey";
import type { PickerOption } from "korvessa-ui/components/shared/advanced-response-picker/options";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import {
  SURVEY_DEFAULT_CHART_TYPE,
  SURVEY_DEFAULT_QUESTION_TYPE,
  SURVEY_DEFAULT_RESULT_TYPE,
  SURVEY_QUESTION_TYPES,
} from "korvessa-utilities/constants/surveys";
import { omit, sortBy } from "korvessa-vendor/lodash";

type Fields = Readonly<Record<string, unknown>>;

/** A poll as its form holds it. */
export type SurveyValues = Readonly<{
  editSurvey: Fields;
  /** The questions as they are stored; a new poll has one. */
  attributes: readonly Fields[];
  /**
   * The open question, held apart from its copy in attributes. toUpsert puts it in at its index.
   */
  editAttribute: Fields;
  /**
   * The options of the open question only, with the id of a stored label as the key.
   */
  editLabelsAttribute: readonly PickerOption[];
  editSurveyInstance?: Fields | undefined;
}>;

export type SurveyPlace = Readonly<{
  communityId: string;
  surveyId?: string | undefined;
  entityId?: string | undefined;
  entityCollectionName?: string | undefined;
  editAttributeIndex?: number | undefined;
}>;

type Edited = Readonly<{
  surveyType: string;
  survey?: Survey | undefined;
  surveyInstance?: RecordIn<"surveys-instances"> | null | undefined;
  editAttributeIndex?: number | undefined;
}>;

/** Results are the server's, and long. Whether it is closed has a switch of its own: a colleague may just have used it. */
const NOT_EDITED = ["summary", "hiddenAnswers", "isClosed"];

/**
 * Sorted by position, since the editor shows options in the order it gets them. Without a question
 * the list is empty.
 */
const choicesOf = (question: Attribute | undefined): RecordIn<"labels">[] =>
  sortBy(question?.getLabelSetLabels() ?? [], "position");

const NEW_QUESTION = {
  type: SURVEY_DEFAULT_QUESTION_TYPE.attributeType,
  chartType: SURVEY_DEFAULT_CHART_TYPE,
  resultType: SURVEY_DEFAULT_RESULT_TYPE,
};

export function toSurveyValues({
  surveyType,
  survey,
  surveyInstance,
  editAttributeIndex = 0,
}: Edited): SurveyValues {
  const questions = survey?.getAttributes() ?? [];
  // Undefined for a new poll and for an index beyond the last question; the form then starts from
  // NEW_QUESTION.
  const edited = questions[editAttributeIndex];
  // Omitting nothing still has a use: lodash returns a plain copy, so the form holds values and
  // not the model objects.
  return {
    editSurvey: survey
      ? omit(survey, [])
      : { type: surveyType, callToActionLabel: SURVEY_DEFAULT_QUESTION_TYPE.callToActionLabel },
    attributes: questions.length > 0 ? questions.map((question) => omit(question, [])) : [NEW_QUESTION],
    editAttribute: edited ? omit(edited, []) : NEW_QUESTION,
    editLabelsAttribute: choicesOf(edited).map(({ _id: key, name: value, color }) => ({ key, value, color })),
    ...(surveyInstance && { editSurveyInstance: omit(surveyInstance, NOT_EDITED) }),
  };
}

export const isMultiChoice = (question: unknown): boolean =>
  textOf(question, "type") === SURVEY_QUESTION_TYPES.MULTI_CHOICE.attributeType;

/** What is missing, in the shape of the values. */
export function validateSurvey(values: object): Record<string, unknown> {
  // A key appears only if something is wrong, so an empty object means that the poll can be saved.
  // Empty values give editSurvey and editAttribute, but not the options: without a type the
  // question is not multiple choice.
  const question = memberOf(values, "editAttribute");
  const options = memberOf(values, "editLabelsAttribute");
  const hasOptions = Array.isArray(options) && options.length > 0;
  return {
    ...(!textOf(memberOf(values, "editSurvey"), "name") && {
      editSurvey: { name: "Friendly Name must be set" },
    }),
    ...(!textOf(question, "label") && { editAttribute: { label: "Question must be set" } }),
    ...(isMultiChoice(question) && !hasOptions && { editLabelsAttribute: "Options must be set" }),
  };
}

/** A poll as the server takes it. The questions that were not open in the form stay as they are. */
export function toUpsert(values: SurveyValues, place: SurveyPlace, stored?: Survey) {
  const { communityId, surveyId, entityId, entityCollectionName, editAttributeIndex = 0 } = place;
  const { editSurvey, attributes, editAttribute, editLabelsAttribute, editSurveyInstance } = values;
  const questions = stored?.getAttributes() ?? [];
  // Comes from the stored question, so that options added now join the set that the question
  // already has. A new question has none, and the field is left out.
  const labelSetId = questions[editAttributeIndex]?.labelSetId;
  // The picker's key and value become _id and name again. An option without a key is new and goes
  // without an _id: { value: "Soup", color: "#ff0000" } becomes that name and colour with the
  // community.
  const edited = editLabelsAttribute.map(({ key: _id, value: name, color }) => ({
    ...(_id && { _id }),
    ...(labelSetId && { labelSetId }),
    name,
    color,
    communityId,
  }));
  // Options are filed under the question's id, or under its index as text while it has none. An
  // open question of free text gets an empty list even if options are left in the form; the other
  // questions get their stored labels.
  const choices = attributes.map((question, index) => [
    textOf(question, "_id") ?? String(index),
    index === editAttributeIndex
      ? isMultiChoice(editAttribute)
        ? edited
        : []
      : choicesOf(questions[index]).map((label) => omit(label, [])),
  ]);
  // Later entries win: the collection, ids and community of the place replace what the values say.
  // The open question is merged over its id, and its allowMultiple is always sent as true or
  // false, even if the checkbox was never touched.
  return {
    communityId,
    survey: {
      ...omit(editSurvey, ["collectionName"]),
      ...(entityCollectionName && { entityCollectionName }),
      ...(surveyId && { _id: surveyId }),
      communityId,
    },
    attributes: attributes.map((question, index) =>
      index === editAttributeIndex
        ? {
            ...(textOf(question, "_id") && { _id: question["_id"] }),
            ...editAttribute,
            allowMultiple: Boolean(editAttribute["allowMultiple"]),
            communityId,
          }
        : { ...question, communityId },
    ),
    labelsByAttribute: Object.fromEntries(choices),
    surveyInstance: {
      ...editSurveyInstance,
      ...(entityCollectionName && { entityCollectionName }),
      ...(entityId && { entityId }),
      communityId,
    },
  };
}

/*
 * Describes what the survey screens submit: the editor with its survey, questions and answers, and
 * the smaller forms that assign, duplicate, unassign, delete or move surveys. The editor's form
 * checks what is being edited against the stored models, loosened for documents that are not saved
 * yet, and takes the rest unchecked. The smaller forms are put together from a shared selection
 * and a shared instance id.
 */
import attributeSchema from "korvessa-schema/models/profiles/attribute";
import { surveySchema } from "korvessa-schema/models/survey";
import { surveyInstanceSchema } from "korvessa-schema/models/survey-instance";
import { change, schema } from "korvessa-platform/schema/schema";
import { communityOwned, identifiable } from "korvessa-schema/types/helpers";
import { findBySelectionSchema } from "korvessa-utilities/param-builders/find-by-selection";

/**
 * A blackbox takes any content without looking into it, so code that reads these fields cannot
 * rely on their shape.
 */
const free = { type: Object, blackbox: true, optional: true } as const;
/**
 * The common start of question and instance: the id is there only once the document is stored.
 */
const stored = identifiable("_id", { optional: true });

/** What the editor has open; saving gives a new question or instance what it still lacks. */
const question = change(stored.extend(attributeSchema.omit("communityId")), {
  collectionName: { optional: true },
});
const instance = change(stored.extend(surveyInstanceSchema.omit("communityId")), {
  surveyId: { optional: true },
});

/**
 * Of the editor's own fields only attributes is compulsory, and it may be an empty list.
 * labelsByAttribute is keyed by the position of the question, as in { 0: [] } for the first.
 */
export const surveyFormSchema = communityOwned().extend(
  schema({
    editSurvey: { type: surveySchema.omit("communityId"), optional: true },
    survey: free,
    editAttribute: { type: question, optional: true },
    /** The questions. */
    attributes: Array,
    "attributes.$": { type: Object, blackbox: true },
    editLabelsAttribute: free,
    /** The answers to choose from, by question. */
    labelsByAttribute: free,
    editSurveyInstance: { type: instance, optional: true },
    surveyInstance: free,
  }),
);

/**
 * Fills in what a submission leaves out: { selected: [ID] } becomes a selection with mode
 * "partial" and an empty excluded list.
 */
const selection = findBySelectionSchema();
const surveyInstanceId = identifiable("surveyInstanceId");

/** For the meetings or organisations that somebody has selected. */
export const surveyAssignFromEntitiesFormSchema = identifiable("surveyId", { optional: true })
  .extend(surveyInstanceSchema.pick("communityId", "entityCollectionName"))
  .extend(selection);

/** For one of them; the surveys are the selection. */
export const surveyAssignToEntityFormSchema = surveyInstanceSchema
  .pick("communityId", "entityId", "entityCollectionName")
  .extend(selection);

export const surveyDuplicateFormSchema = selection;

/**
 * Here the community is compulsory, as the instance model has it; deleting and moving let it be
 * absent.
 */
export const surveyUnassignFormSchema = surveyInstanceId.extend(surveyInstanceSchema.pick("communityId"));

export const surveyDeleteFormSchema = surveyInstanceId.extend(communityOwned(true));

/**
 * Without a position the survey goes to 0, the top; a negative one is refused.
 */
export const surveyMoveFormSchema = surveyInstanceId
  .extend(schema({ position: { type: Number, optional: true, defaultValue: 0, min: 0 } }))
  .extend(communityOwned(true));

/*
 * Checks, before a survey is saved, that the survey, questions, choices and choice sets sent with
 * it belong together. It reads what is stored under the sent ids and throws if anything found
 * belongs elsewhere; it changes nothing itself.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";
import { SURVEY_TYPES } from "korvessa-utilities/constants/surveys";

const { LABEL_SETS, LABELS, PROFILES_ATTRIBUTES, SURVEYS_INSTANCES } = COLLECTIONS_NAMES;

type Place = Readonly<{ communityId: string; entityId?: unknown; entityCollectionName?: unknown }>;

export type EditedParts = Readonly<{
  surveyId: string | undefined;
  /** Where the caller may edit surveys. */
  place: Place;
  attributes: readonly Readonly<Fields>[];
  labelsByAttribute: Readonly<Fields>;
}>;

/**
 * Parts without a text in that field are skipped, so new parts without ids take no part in the
 * checks.
 */
const idsIn = (parts: readonly unknown[], field = "_id"): string[] =>
  parts.flatMap((part) => textOf(part, field) ?? []);

/**
 * Whoever may edit the surveys of one place could otherwise send the ids of others, or of their questions and choices,
 * and change those. Parts with ids that nobody has yet are new.
 */
export function requireOwnParts({ surveyId, place, attributes, labelsByAttribute }: EditedParts): void {
  const { communityId } = place;
  const isAskedHere = { ...place, surveyId, type: { $ne: SURVEY_TYPES.EVALUATION }, removedAt: null };
  const isOwnSurvey = !surveyId || getCollection(SURVEYS_INSTANCES).findOne(isAskedHere) !== undefined;
  const named = { _id: { $in: idsIn(attributes) } };
  // Includes the survey's stored questions even when they were not sent, as their label sets are
  // needed next.
  const questions = getCollection(PROFILES_ATTRIBUTES)
    .find({ communityId, $or: surveyId ? [named, { surveyId }] : [named] })
    .fetch();
  const own = questions.flatMap(({ labelSetId }) => labelSetId ?? []);
  const choices = Object.values(labelsByAttribute).flat();
  // Finds sent choices that are already stored under a set of some other question; a single hit
  // refuses the whole edit.
  const labels = { communityId, _id: { $in: idsIn(choices) }, labelSetId: { $nin: own } };
  const labelSets = { communityId, _id: { $in: idsIn(choices, "labelSetId"), $nin: own } };
  // For survey A, a sent question stored under B fails here. A new survey has no id, so any stored
  // question fails, while an empty list passes.
  const isOwn =
    isOwnSurvey &&
    questions.every((question) => surveyId !== undefined && question.surveyId === surveyId) &&
    getCollection(LABELS).find(labels).count() === 0 &&
    getCollection(LABEL_SETS).find(labelSets).count() === 0;
  if (!isOwn) throw new MethodError(NOT_ALLOWED_ERROR, "The operation is not authorized.");
}

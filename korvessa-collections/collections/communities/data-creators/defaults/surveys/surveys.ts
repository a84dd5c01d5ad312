/*
 * Gives a new community its survey for rating sessions, and offers the builders for questions and
 * their choices. A question is stored as a profile attribute that belongs to the collection of
 * survey answers. Survey and questions refer to each other, so the survey is inserted first, then
 * the questions with its id, and last their ids are written back to the survey. The builders only
 * return fields; inserting them is left to the caller.
 */
import type { Fields } from "korvessa-platform/ejson";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import {
  ATTRIBUTE_TYPE_RATING,
  ATTRIBUTE_TYPE_RICH_TEXT,
} from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const collectionName = COLLECTIONS_NAMES.SURVEYS_ANSWERS;

/**
 * The builders spread these fields before their fixed ones, so a collectionName that is passed in
 * gets replaced.
 */
type Owned = Readonly<Fields & { communityId: string }>;

/** A question of a survey: an attribute of its answers. */
export const createSurveyQuestion = ({
  type = ATTRIBUTE_TYPE_RATING,
  ...fields
}: Owned & Readonly<{ surveyId: string; type?: string }>) => ({
  ...fields,
  type,
  collectionName,
  group: "Basics",
  optional: false,
  isSortable: true,
  isSearchable: true,
  isFilterable: true,
  isEditable: true,
});

/** What holds the choices of a question. */
export const createSurveyMultiChoiceQuestion = <Given extends Owned & Readonly<{ name: string }>>(
  fields: Given,
) => ({ ...fields, collectionName });

/**
 * A choice must name the set it belongs to, where the builder above asks for a name.
 */
export const createSurveyQuestionChoice = <Given extends Owned & Readonly<{ labelSetId: string }>>(
  fields: Given,
) => ({ ...fields, collectionName });

/**
 * Their order becomes that of attributesIds. The three rates give no type, so createSurveyQuestion
 * makes them ratings.
 */
const QUESTIONS = [
  { name: "sessionContentRate", label: "How would you rate the content of this session?" },
  { name: "sessionSpeakersRate", label: "How would you rate this session’s speakers?" },
  { name: "sessionSatisfactionRate", label: "How satisfied were you with this session overall?" },
  {
    name: "sessionFeedback",
    label: "Please feel free to share any feedback regarding this session below.",
    type: ATTRIBUTE_TYPE_RICH_TEXT,
  },
];

/** Makes the survey in which members rate sessions. Answers its id. */
export function createSessionEvaluation(communityId: string): string {
  logObjectCreation("Creating default surveys");
  const collection = getCollection(COLLECTIONS_NAMES.SURVEYS);
  const surveyId = collection.insert({
    communityId,
    name: "Session evaluation",
    entityCollectionName: COLLECTIONS_NAMES.MEETINGS,
  });
  const attributesIds = QUESTIONS.map((question) =>
    getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES).insert(
      createSurveyQuestion({ ...question, communityId, surveyId }),
    ),
  );
  // If an insert above throws, this is not reached and the survey stays without its list of
  // questions.
  collection.update(surveyId, { $set: { attributesIds } }, { communityId });
  return surveyId;
}

/**
 * The void drops the id; call createSessionEvaluation where it is needed.
 */
export const surveys: Creator = ({ communityId }) => void createSessionEvaluation(communityId);

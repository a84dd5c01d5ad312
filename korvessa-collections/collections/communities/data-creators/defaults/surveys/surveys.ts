import type { Fields } from "korvessa-platform/ejson";
import { ATTRIBUTE_TYPE_RATING } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const collectionName = COLLECTIONS_NAMES.SURVEYS_ANSWERS;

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

export const createSurveyQuestionChoice = <Given extends Owned & Readonly<{ labelSetId: string }>>(
  fields: Given,
) => ({ ...fields, collectionName });

import { type DocumentOf, Id, Integer, schema } from "korvessa-platform/schema/schema";
import { communityOwned, identifiable } from "korvessa-schema/types/helpers";
import { text } from "korvessa-schema/types/optional";
import removable from "korvessa-schema/types/removable";
import timestamps from "korvessa-schema/types/timestamps";
import {
  SURVEY_DEFAULT_TYPE,
  SURVEY_ENTITY_COLLECTIONS,
  SURVEY_TYPES_VALUES,
} from "korvessa-utilities/constants/surveys";
import { valuesOf } from "korvessa-utilities/constants/table";

const count = { type: Integer, optional: true, defaultValue: 0, min: 0 } as const;

/** A questionnaire or poll. Where it is asked, its instances say. */
export const surveySchema = identifiable("_id", { optional: true })
  .extend(
    schema({
      name: text,
      type: { ...text, allowedValues: SURVEY_TYPES_VALUES, defaultValue: SURVEY_DEFAULT_TYPE },
      /** The kind of records to which the survey is assigned, as long as it is. */
      entityCollectionName: { ...text, allowedValues: valuesOf(SURVEY_ENTITY_COLLECTIONS) },
      entityCount: count,
      /** On the button that sends an answer. */
      callToActionLabel: text,
      /** On the button that leads to the polls. */
      callToActionRedirectButtonLabel: text,
      /** The questions. */
      attributesIds: { type: Array, optional: true },
      "attributesIds.$": Id,
      answersCount: count,
    }),
  )
  .extend(communityOwned())
  .extend(removable)
  .extend(timestamps)
  .readableBy("everyone");

export type Survey = DocumentOf<typeof surveySchema>;

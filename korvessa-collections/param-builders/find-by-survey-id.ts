/*
 * Selects the records of one survey by `surveyId`, a term that may be left out.
 */
import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findBySurveyIdBuilder = paramBuilder(
  idSchema("surveyId", { optional: true }),
  equalsId("surveyId"),
);

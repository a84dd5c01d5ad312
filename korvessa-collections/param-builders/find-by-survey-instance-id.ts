/*
 * Selects the records of one survey instance by `surveyInstanceId`, a term that may be left out.
 */
import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findBySurveyInstanceIdBuilder = paramBuilder(
  idSchema("surveyInstanceId", { optional: true }),
  equalsId("surveyInstanceId"),
);

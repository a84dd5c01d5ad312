/*
 * Leaves out the records of the listed surveys; an empty or absent list sets no condition.
 */
import { idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { always, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export default paramBuilder(idsSchema("excludeSurveyIds", { optional: true }), ({ excludeSurveyIds = [] }) =>
  excludeSurveyIds.length > 0 ? always({ surveyId: { $nin: excludeSurveyIds } }) : {},
);

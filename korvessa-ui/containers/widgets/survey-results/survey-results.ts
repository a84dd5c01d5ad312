/*
 * Gives the view of survey results its widget data and the survey instance's id from the route,
 * undefined where the route names none.
 */
import { SurveyResultsWidget } from "korvessa-ui/components/widgets/survey-results";
import type { RouteProps } from "korvessa-ui/containers/helpers/container";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { adds, compose } from "korvessa-ui/util/compose/composer";

export default compose(
  widget("SurveyResults"),
  adds("withSurveyInstanceId", ({ routeParams }: RouteProps) => ({
    surveyInstanceId: routeParams?.["surveyInstanceId"] ?? undefined,
  })),
)(SurveyResultsWidget);

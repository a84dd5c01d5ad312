export { SurveyResultsWidget } from "korvessa-ui/components/widgets/survey-results/survey-results";

export { SurveyForm, SurveyForm as default } from "korvessa-ui/components/surveys/form/form";

export { SurveyInstanceComponent } from "korvessa-ui/components/surveys/survey-instance/survey-instance";
export { SurveysInstances } from "korvessa-ui/components/surveys/survey-instance/surveys-instances";

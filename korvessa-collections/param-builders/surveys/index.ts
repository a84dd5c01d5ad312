export { default as excludeBySurveyIds } from "./exclude-by-survey-ids";

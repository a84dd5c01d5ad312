export { default as ScoreActivitiesWidget } from "korvessa-ui/components/widgets/score-activities/score-activities";

export { default as GameActivitiesWidget } from "korvessa-ui/components/widgets/game-activities/game-activities";

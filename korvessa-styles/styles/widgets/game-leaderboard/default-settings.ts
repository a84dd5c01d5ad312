export {
  BIG_BUSINESS,
  BLUE_ROCK,
  FUTURE_TECH,
  GREENCON,
} from "korvessa-styles/styles/widgets/game-activities/default-settings";

export {
  GREENCON,
  BIG_BUSINESS,
  BLUE_ROCK,
  FUTURE_TECH,
} from "korvessa-styles/styles/widgets/game-activities/default-settings";

export {
  BIG_BUSINESS,
  BLUE_ROCK,
  FUTURE_TECH,
  GREENCON,
} from "korvessa-styles/styles/widgets/facebook-page/default-settings";

export { BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH, GREENCON } from "korvessa-styles/styles/shared/attribute";

export { FEED_DATA_SOURCE_NAMES } from "korvessa-utilities/constants/data-feeds";

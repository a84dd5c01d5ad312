export { DATA_MODEL_NAMES as default } from "korvessa-utilities/constants/data-import";

export { IMPORT_JOB_DATA_SOURCES as default } from "korvessa-utilities/constants/data-import";

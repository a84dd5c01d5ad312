export { default as byIdsData } from "korvessa-ui/containers/helpers/files/by-ids-data";

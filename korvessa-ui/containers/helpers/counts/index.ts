export { default as bySearchData } from "korvessa-ui/containers/helpers/counts/by-search-data";

export { default, generateSearchTerms } from "korvessa-ui/components/shared/tables/searchable/searchable";

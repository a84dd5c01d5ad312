export { GeoSuggest as default } from "korvessa-ui/components/forms/fields/geosuggest/geosuggest";

export { default } from "korvessa-collections/collections/page-routes/page-routes";

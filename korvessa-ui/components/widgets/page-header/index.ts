export { default as PageHeaderWidget } from "korvessa-ui/components/widgets/page-header/page-header";

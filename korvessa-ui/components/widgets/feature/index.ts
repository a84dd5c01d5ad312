export { default as FeatureWidget } from "korvessa-ui/components/widgets/feature/feature";

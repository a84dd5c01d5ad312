export { default as AboutAppWidget } from "korvessa-ui/components/widgets/about-app/about-app";

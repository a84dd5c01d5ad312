export { default as ZemloWebinarWidget } from "korvessa-ui/components/widgets/zemlo-webinar/zemlo-webinar";

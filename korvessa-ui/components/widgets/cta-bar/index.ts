export { default as CtaBarWidget } from "korvessa-ui/components/widgets/cta-bar/cta-bar";

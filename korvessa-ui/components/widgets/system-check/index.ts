export { default as SystemCheckWidget } from "korvessa-ui/components/widgets/system-check/system-check";

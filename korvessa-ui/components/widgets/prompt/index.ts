export { default as PromptWidget } from "korvessa-ui/components/widgets/prompt/prompt";

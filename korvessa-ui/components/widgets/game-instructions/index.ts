export { default as GameInstructionsWidget } from "korvessa-ui/components/widgets/game-instructions/game-instructions";

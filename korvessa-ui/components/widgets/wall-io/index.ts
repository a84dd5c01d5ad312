export { WallIoWidget } from "korvessa-ui/components/widgets/wall-io/wall-io";

export { default as DesktopHeaderWidget } from "korvessa-ui/components/widgets/desktop-header/desktop-header";

export { Chrome, Hue, Sketch } from "@uiw/react-color";

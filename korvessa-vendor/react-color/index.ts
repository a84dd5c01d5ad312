export { Chrome, color, hexToHsva, Hue, rgbaStringToHsva, Sketch, validHex } from "@uiw/react-color";
export type { ColorResult, HsvaColor } from "@uiw/react-color";

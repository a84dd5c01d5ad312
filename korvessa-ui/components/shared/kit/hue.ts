export { Hue as default } from "korvessa-vendor/react-color";

export { toString } from "qrcode";

export { default } from "react-player/lazy";
export type { ReactPlayerProps } from "react-player";

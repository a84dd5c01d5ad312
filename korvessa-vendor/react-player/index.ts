import { defaultOf } from "korvessa-vendor/default-of";
import player from "react-player/lazy";

export type { ReactPlayerProps } from "react-player";

/** Plays what an address leads to; the code for each service loads when it is first needed. */
export const ReactPlayer = defaultOf(player);
export default ReactPlayer;

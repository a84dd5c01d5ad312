/*
 * Draws a player for a sound that is embedded in the code.
 */
import { ReactPlayer as Player } from "korvessa-vendor/react-player";

/** One second of silence. */
const SOUND = "data:audio/wav;base64,UklGRiQAAABXQVZFZm10IBAAAAABAAEAQB8AAEAfAAABAAgAZGF0YQAAAAA=#.wav";

/**
 * The answer of canPlay is only written to an attribute.
 */
export default function Media() {
  return (
    <Player url={SOUND} controls height={40} data-can-play={Player.canPlay("https://youtu.be/aaaaaaaaaaa")} />
  );
}

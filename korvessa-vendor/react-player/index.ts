import { defaultOf } from "korvessa-vendor/default-of";
import player from "react-player/lazy";
import type { ComponentType } from "react";

export type { ReactPlayerProps } from "react-player";

/** Plays what an address leads to; the code for each service loads when it is first needed. */
export const ReactPlayer = defaultOf(player);
export default ReactPlayer;

/** What a reference to the player holds. */
export type MediaPlayerInstance = InstanceType<typeof ReactPlayer>;

/** A player of our own for addresses that the library does not know. */
type OwnPlayer<Props> = ComponentType<Props> & Readonly<{ canPlay: (url: unknown) => boolean }>;

/** Own players are asked first, in this order, whether they can play an address. */
export function addPlayers<Props>(players: readonly OwnPlayer<Props>[]): void {
  for (const own of players) {
    const key = own.displayName ?? own.name;
    const entry = { key, name: key, canPlay: own.canPlay, lazyPlayer: own };
    // The library's types ask for a whole media player here.
    const add: unknown = Reflect.get(ReactPlayer, "addCustomPlayer");
    if (typeof add === "function") Reflect.apply(add, ReactPlayer, [entry]);
  }
}

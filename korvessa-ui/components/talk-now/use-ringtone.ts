import { useEffect } from "korvessa-vendor/react";

/** Plays a sound again and again while it rings. */
export function useRingtone(url: string, isRinging: boolean): void {
  useEffect(() => {
    if (!isRinging) return undefined;
    const sound = new Audio(url);
    sound.loop = true;
    // Browsers let a page be heard only after somebody has clicked in it: until then the call is seen, and it sounds
    // from the first click on.
    const play = (): void => void sound.play().catch(() => undefined);
    play();
    addEventListener("pointerdown", play, { once: true });
    return () => {
      removeEventListener("pointerdown", play);
      sound.pause();
    };
  }, [url, isRinging]);
}

import { onImagesLoaded } from "korvessa-utilities/common/events";
import { isEqual, mapValues } from "korvessa-vendor/lodash";
import { useLayoutEffect } from "korvessa-vendor/react";
import type { Dispatch, RefObject, SetStateAction } from "korvessa-vendor/react";

export type Size = Readonly<{ width: number; height: number }>;

export type MeasuredSizes = Readonly<{
  /** The elements that have registered themselves, by the ids under which others ask for their sizes. */
  sizeRefs: Readonly<Record<string, RefObject<HTMLElement | null>>>;
  sizes: Readonly<Record<string, Size>>;
}>;

const NOTHING: Size = { width: 0, height: 0 };

export function measure(element: Element | null | undefined): Size {
  if (!element) return NOTHING;
  const { width, height } = element.getBoundingClientRect();
  return { width, height };
}

/** Measures the registered elements again when their images have come, and when the window changes. */
export function useSizesEffect(
  { sizeRefs }: MeasuredSizes,
  setState: Dispatch<SetStateAction<MeasuredSizes>>,
): void {
  // Whoever sees a size may change the window at once.
  useLayoutEffect(() => {
    const take = (measured: MeasuredSizes["sizes"]): void =>
      setState((state) => {
        const sizes = { ...state.sizes, ...measured };
        return isEqual(sizes, state.sizes) ? state : { ...state, sizes };
      });
    const waiting = Object.entries(sizeRefs).flatMap(([id, { current }]) =>
      current
        ? onImagesLoaded((element) => take({ [id]: measure(element) }), current, { runOnlyIfNoLoaded: true })
        : [],
    );
    const measureAll = (): void => take(mapValues(sizeRefs, ({ current }) => measure(current)));
    window.addEventListener("resize", measureAll);
    return () => {
      window.removeEventListener("resize", measureAll);
      for (const stop of waiting) stop();
    };
  }, [sizeRefs, setState]);
}

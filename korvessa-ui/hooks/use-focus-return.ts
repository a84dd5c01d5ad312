import { getFocusableElements } from "korvessa-utilities/common/accessibility";
import { useEffect, useRef, useState } from "korvessa-vendor/react";
import type { FocusEvent, RefObject } from "korvessa-vendor/react";

/** The part of the page that its address decides. Beyond it nothing stands for what has gone. */
const CONTENT = ".group-wrap";

const isShown = (element: Element): boolean => element.getClientRects().length > 0;

const textOf = (element: Element): string => element.getAttribute("aria-label") ?? element.textContent ?? "";

type Place = Readonly<{
  element: HTMLElement;
  text: string;
  around: readonly Element[];
  /** Who uses the mouse sees no focus, and the page must not scroll to it. */
  isSeen: boolean;
}>;

/** Where the focus is, told so that the place is found again when its button has been drawn anew. */
function findPlace(): Place | undefined {
  const element = document.activeElement;
  if (!(element instanceof HTMLElement) || element === document.body) return undefined;
  const around: Element[] = [];
  for (let next = element.parentElement; next && next !== document.body; next = next.parentElement) {
    if (next.matches(CONTENT)) break;
    around.push(next);
  }
  return { element, text: textOf(element), around, isSeen: element.matches(":focus-visible") };
}

/** The element itself, else the one that stands for it now: of the same name, or the first beside which it stood. */
function findAgain({ element, text, around }: Place): HTMLElement | undefined {
  if (isShown(element)) return element;
  const nearest = around.find(isShown);
  const offered = nearest ? getFocusableElements(nearest) : [];
  return offered.find((one) => textOf(one) === text) ?? offered[0];
}

/** Takes the focus back to where it was. */
export const returnFocus = (place: Place): void => findAgain(place)?.focus({ preventScroll: !place.isSeen });

function isFocusLost(): boolean {
  const focused = document.activeElement;
  return !focused || focused === document.body || !isShown(focused);
}

/**
 * For what opens over the page or in the place of its button, a dialog or a form: when it goes, the focus returns to
 * where it came from, unless somebody has taken it elsewhere.
 */
export function useFocusReturn(): Place | undefined {
  const [place] = useState(findPlace);
  useEffect(
    () => () => {
      // What takes its place is drawn by then.
      setTimeout(() => {
        if (place && isFocusLost()) returnFocus(place);
      });
    },
    [place],
  );
  return place;
}

/** The same for where there is no component to call it, as beside an element that is not always there. */
export function FocusReturn(): null {
  useFocusReturn();
  return null;
}

/**
 * For a form that has taken the place of its button: the element with this reference takes the focus too, and Tab leads
 * on to its first control. It needs the tab index -1.
 */
export function useFocusInPlace<Taking extends HTMLElement>(isAskedFor = false): RefObject<Taking | null> {
  const ref = useRef<Taking>(null);
  const place = useFocusReturn();
  useEffect(() => {
    // A form that comes with its page takes nothing. One whose code came late has not seen its button.
    if ((place || isAskedFor) && isFocusLost()) ref.current?.focus({ preventScroll: !place?.isSeen });
  }, [place, isAskedFor]);
  return ref;
}

/**
 * For views that take each other's place, with the button that led there: the element with this reference stands before
 * them, and takes the focus that went with the last one.
 */
export function useFocusOnChange<Taking extends HTMLElement>(view: string): RefObject<Taking | null> {
  const ref = useRef<Taking>(null);
  const seenRef = useRef(view);
  useEffect(() => {
    if (seenRef.current !== view && isFocusLost()) ref.current?.focus({ preventScroll: true });
    seenRef.current = view;
  }, [view]);
  return ref;
}

/**
 * For buttons that go, move or rest for a while when they have done their work: the focus goes on there, or at the
 * nearest that is left. The element around them takes what this answers.
 */
export function useFocusBeside(): Readonly<{ onFocus: () => void; onBlur: (event: FocusEvent) => void }> {
  const placeRef = useRef<Place>(undefined);
  const goOn = (): void => {
    const place = placeRef.current;
    if (!place || place.element.matches(":disabled")) return;
    // What takes its place is drawn by then.
    setTimeout(() => isFocusLost() && returnFocus(place));
  };
  useEffect(goOn);
  useEffect(() => goOn, []);
  return {
    onFocus: () => void (placeRef.current = findPlace()),
    onBlur({ target }) {
      // A button that rests was not left. One that goes is not heard here.
      if (!target.matches(":disabled")) placeRef.current = undefined;
    },
  };
}

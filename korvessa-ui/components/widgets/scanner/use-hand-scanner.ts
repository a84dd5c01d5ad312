import { useEffect, useEffectEvent } from "korvessa-vendor/react";
import type { RefObject } from "korvessa-vendor/react";

type Field = HTMLInputElement | HTMLTextAreaElement;

/** A badge begins after a rest, in milliseconds. */
const REST = 300;

/** Whether a scanner has typed so many letters in so many milliseconds: nobody writes a note as fast. */
const isTooFast = (letters: number, time: number): boolean => letters > 2 && time < 60 * (letters - 1);

const fieldAt = (target: EventTarget | null): Field | undefined =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement ? target : undefined;

/** Gives a field the text back that it had, past what the view believes to be in it. */
function putBack(field: Field, text: string, caret: number | null): void {
  Reflect.set(Object.getPrototypeOf(field), "value", text, field);
  if (caret !== null) field.setSelectionRange(caret, caret);
  field.dispatchEvent(new Event("input", { bubbles: true }));
}

/**
 * Hears a scanner that types what a badge says, and then Enter or Tab. It knows nothing of the page: what is typed beside all
 * fields goes into the one for codes. In a note only its speed tells it from a person.
 */
export function useHandScanner(
  onCode: (code: string) => void,
  codeField: RefObject<HTMLInputElement | null>,
): void {
  const take = useEffectEvent(onCode);
  useEffect(() => {
    let code = "";
    let [first, last] = [0, 0];
    let field: Field | undefined;
    let text = "";
    let caret: number | null = null;
    const listen = (event: KeyboardEvent): void => {
      const { key, target, timeStamp } = event;
      if (target === codeField.current) return;
      if (target instanceof HTMLElement && target.isContentEditable) return;
      const place = fieldAt(target);
      if (!place) {
        const isShortcut = event.ctrlKey || event.metaKey || event.altKey;
        // The space bar presses the button that has the focus.
        if (key.length === 1 && key !== " " && !isShortcut) codeField.current?.focus();
        return;
      }
      if (timeStamp - last > REST || place !== field || event.repeat) {
        [code, first, field] = ["", timeStamp, place];
        [text, caret] = [place.value, place.selectionStart];
      }
      last = timeStamp;
      if (key.length === 1) code += key;
      if (key !== "Enter" && key !== "Tab") return;
      last = 0;
      if (!isTooFast(code.length, timeStamp - first)) return;
      event.preventDefault();
      event.stopPropagation();
      putBack(place, text, caret);
      // By then the page knows that the note is as it was.
      setTimeout(take, 0, code);
    };
    document.addEventListener("keydown", listen, true);
    return () => document.removeEventListener("keydown", listen, true);
  }, [codeField]);
}

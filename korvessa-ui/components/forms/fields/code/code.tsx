/*
 * Puts a code editor, loaded apart, into a form and reports its text with a delay. Typing goes
 * through one debounced function, which finds the newest handlers through a ref. Leaving the
 * editor or unmounting it flushes what still waits.
 */
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { Pending } from "korvessa-ui/components/forms/fields/pending";
import type { FormNotes } from "korvessa-ui/components/forms/inputs/element";
import { useLabelling } from "korvessa-ui/components/forms/labelling";
import { debounce } from "korvessa-vendor/lodash";
import { Suspense, useEffect, useMemo, useRef } from "korvessa-vendor/react";

const CodeEditor = lazyPart(() => import("korvessa-ui/components/shared/editors/code/code"));

const PAUSE = 300;

type CodeProps = FormNotes &
  Readonly<{
    name?: string | undefined;
    value?: string | null | undefined;
    syntax?: string | undefined;
    onChange?: ((text: string) => void) | undefined;
    onBlur?: ((text: string) => void) | undefined;
    onFocus?: ((text: string) => void) | undefined;
    /** Sets a field of the form by its name. */
    autofill?: ((name: string, text: string) => void) | undefined;
  }>;

/** Code, which reaches the form when there is a pause in typing. */
function Code({ name = "", value, syntax, onChange, onBlur, onFocus, autofill }: CodeProps) {
  const labelling = useLabelling();
  const reportRef = useRef<(text: string) => void>(() => undefined);
  // Runs after each render: the debounced function is made once and would otherwise keep the
  // handlers and the name of the first render.
  useEffect(() => {
    reportRef.current = (text) => {
      onChange?.(text);
      autofill?.(name, text);
    };
  });
  // A new one at each render would have a timer of its own, and a single pause could report
  // several texts.
  const reportLater = useMemo(() => debounce((text: string) => reportRef.current(text), PAUSE), []);
  // Nothing is lost when the editor goes before the pause is over.
  useEffect(() => () => reportLater.flush(), [reportLater]);
  return (
    <Suspense fallback={<Pending />}>
      <CodeEditor
        {...labelling}
        value={value}
        syntax={syntax}
        onChange={reportLater}
        onBlur={(text) => {
          // Queued and flushed at once, so `onChange` and `autofill` have run before `onBlur`,
          // even if nothing was typed.
          reportLater(text);
          reportLater.flush();
          onBlur?.(text);
        }}
        onFocus={onFocus}
      />
    </Suspense>
  );
}

export default Code;

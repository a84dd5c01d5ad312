import { Loading } from "korvessa-ui/components/shared/loading";
import { debounce } from "korvessa-vendor/lodash";
import { useEffect, useMemo, useRef, useState } from "korvessa-vendor/react";
import type { ComponentProps, FormEvent, SyntheticEvent } from "korvessa-vendor/react";

type Props = Omit<ComponentProps<"form">, "onChange" | "onSubmit" | "onBlur"> &
  Readonly<{
    /** Gets what stands in the element that was changed or left. */
    onChange?: ((value: string) => void) | undefined;
    /** Called after each report, and when somebody submits the form themselves: only then with the event. */
    onSubmit?: ((event?: FormEvent<HTMLFormElement>) => void) | undefined;
    debounceWaitTime?: number;
    fireOnChange?: boolean;
    fireOnBlur?: boolean;
  }>;

/** A button or link in the form has nothing to report. */
const valueOf = ({ target }: SyntheticEvent): string | undefined =>
  target instanceof HTMLInputElement ||
  target instanceof HTMLSelectElement ||
  target instanceof HTMLTextAreaElement
    ? target.value
    : undefined;

/** A form without a button: it tells of its changes by itself, once there is a pause. */
export function ReactiveForm({
  onChange,
  onSubmit,
  debounceWaitTime = 500,
  fireOnChange = false,
  fireOnBlur = true,
  ...rest
}: Props) {
  const [isPending, setIsPending] = useState(false);
  const handlersRef = useRef({ onChange, onSubmit });
  useEffect(() => {
    handlersRef.current = { onChange, onSubmit };
  });
  const report = useMemo(
    () =>
      debounce((value: string) => {
        handlersRef.current.onChange?.(value);
        handlersRef.current.onSubmit?.();
        setIsPending(false);
      }, debounceWaitTime),
    [debounceWaitTime],
  );
  // What was typed last counts also when the form goes before the pause is over.
  useEffect(() => () => report.flush(), [report]);

  const hear = (event: SyntheticEvent): void => {
    const value = valueOf(event);
    if (value === undefined) return;
    setIsPending(true);
    report(value);
  };
  const submit = (event: FormEvent<HTMLFormElement>): void => {
    // The browser would load the page anew.
    if (!rest.action) event.preventDefault();
    onSubmit?.(event);
  };
  return (
    <div className="form">
      <form
        {...rest}
        onSubmit={submit}
        onChange={fireOnChange ? hear : undefined}
        onBlur={fireOnBlur ? hear : undefined}
      />
      {isPending && <Loading />}
    </div>
  );
}

export default ReactiveForm;

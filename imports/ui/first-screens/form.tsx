import { Problem } from "imports/ui/first-screens/message";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { useContext, useState } from "korvessa-vendor/react";
import type { FormEvent, PropsWithChildren, ReactNode } from "korvessa-vendor/react";

/** What was typed, by the names of the fields. */
export type Values = Readonly<Record<string, string>>;

type Props = PropsWithChildren<
  Readonly<{
    submitText: string;
    /** Fails when the form could not be sent; what was typed stays then. */
    onSubmit: (values: Values) => Promise<unknown>;
    /** Tells the user what went wrong, and what to do about it. */
    explain: (error: unknown) => ReactNode;
  }>
>;

const read = (form: HTMLFormElement): Values =>
  Object.fromEntries(
    [...new FormData(form)].flatMap(([name, value]) => (typeof value === "string" ? [[name, value]] : [])),
  );

/** A form that is sent to the server and waits for its answer. */
export function Form({ submitText, onSubmit, explain, children }: Props) {
  const isConnected = useContext(OfflineContext);
  const [isSending, setIsSending] = useState(false);
  const [problem, setProblem] = useState<ReactNode>();

  const submit = (event: FormEvent<HTMLFormElement>): void => {
    event.preventDefault();
    if (isSending) return;
    if (!isConnected) {
      setProblem(
        "This needs a connection. What you have typed stays here: send it when you are online again.",
      );
      return;
    }
    setIsSending(true);
    setProblem(undefined);
    onSubmit(read(event.currentTarget))
      .catch((error: unknown) => setProblem(explain(error)))
      .finally(() => setIsSending(false));
  };
  return (
    <form onSubmit={submit} aria-busy={isSending}>
      {children}
      {problem && <Problem>{problem}</Problem>}
      <button type="submit" className="main">
        {isSending ? "One moment …" : submitText}
      </button>
    </form>
  );
}

import { userId } from "korvessa-platform/accounts/current-user";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import type { NewMessage } from "korvessa-ui/components/messages/form/create";
import { forgetDraft, readDraft, writeDraft } from "korvessa-ui/composers/with-redux-form/keep-draft";
import { useFormValue } from "korvessa-ui/hooks/use-form-value";
import { useIsHere } from "korvessa-ui/hooks/use-is-here";
import { textsIn } from "korvessa-utilities/common/operation";
import { UNEXPECTED_ERROR_MESSAGE } from "korvessa-utilities/constants/flashes";
import { useEffect, useState } from "korvessa-vendor/react";
import { getIn, useForm } from "korvessa-vendor/react-final-form";

type Line = Readonly<{ body: string }>;

/**
 * Sends the lines of a chat as fast as they are written: each leaves the text at once, and calls reach the server in
 * their order. A refused one comes back into the text as soon as nothing else stands there.
 */
export function useLines(name: string, submit: (message: NewMessage) => Promise<unknown>) {
  const { change, getState } = useForm();
  const isHere = useIsHere();
  const draft = `refused ${name}`;
  const [sending, setSending] = useState<readonly Line[]>([]);
  const [refused, setRefused] = useState(() => textsIn(readDraft(draft)["lines"]));
  const [refusal, setRefusal] = useState<string>();

  useEffect(() => {
    if (refused.length > 0) writeDraft(draft, { lines: refused });
    else forgetDraft(draft);
  }, [draft, refused]);

  const body = useFormValue("body");
  const [next] = refused;
  useEffect(() => {
    // A draft may have come back meanwhile.
    if (next === undefined || body || getIn(getState().values, "body")) return;
    change("body", next);
    setRefused(([, ...others]) => others);
  }, [body, next, change, getState]);

  const refuse = (line: string, writerId: string | null, reason: unknown): void => {
    if (isHere() && writerId === nonreactive(userId)) {
      setRefusal(typeof reason === "string" ? reason : UNEXPECTED_ERROR_MESSAGE);
      setRefused((lines) => [...lines, line]);
    }
    // Whoever has signed in here since must not find it.
    else writeDraft(draft, { lines: [...textsIn(readDraft(draft, writerId)["lines"]), line] }, writerId);
  };
  const sendLine = (): void => {
    const message: NewMessage = getState().values;
    if (!message.body) return;
    const line = { body: message.body };
    const writerId = nonreactive(userId);
    setSending((lines) => [...lines, line]);
    // The reason stands beside a line that comes back now.
    if (refused.length === 0) setRefusal(undefined);
    change("body", null);
    // Its writer may have gone elsewhere while a picture was on its way.
    forgetDraft(name);
    submit(message)
      .catch((reason: unknown) => refuse(line.body, writerId, reason))
      .finally(() => setSending((lines) => lines.filter((one) => one !== line)));
  };
  return { sendLine, sending: sending.map(({ body }) => body), refused, refusal };
}

import { defaultConnection } from "korvessa-platform/client/default";
import { autorun, nonreactive } from "korvessa-platform/reactivity/computation";
import { show, STASHED } from "korvessa-ui/actions/flashes";
import { PATIENCE, sayWhenLate } from "korvessa-ui/actions/say-when-late";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { showDone } from "korvessa-ui/notifications/notices";
import type { AppDispatch } from "korvessa-ui/store-state";
import { textOf } from "korvessa-utilities/common/operation";
import { FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import type { LeadInteractionType } from "korvessa-utilities/constants/leads";
import { useState } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

type Contact = Readonly<{
  organizationId: string;
  personId: string;
  communityId: string;
  type: LeadInteractionType;
  note?: string;
  message?: string;
}>;

type Words = Readonly<{ done?: string; failed: string }>;

/** Ends with true when the server has answered, and with false when the device keeps the call for later. */
export const sentOrKept = (sending: Promise<unknown>): Promise<boolean> =>
  new Promise((resolve, reject) => {
    const goOn = (): void => {
      if (globalThis.methodsStore) resolve(false);
    };
    // By then the device has the call, and the connection may be gone without a sign.
    const timer = setTimeout(goOn, PATIENCE);
    const waiting = nonreactive(() =>
      autorun(() => {
        if (!defaultConnection().status().connected) goOn();
      }),
    );
    void sending
      .then(() => resolve(true), reject)
      .finally(() => {
        clearTimeout(timer);
        waiting.stop();
      });
  });

/**
 * Sends what is said about a lead, or by them. Answers whether its writer can go on: at once also without a connection, since
 * the next visitor stands before them.
 */
export function useLeadContact({ done, failed }: Words) {
  const { call } = useMethod("leads#registerLeadInteraction", { tellsRefusal: true });
  const [isSending, setIsSending] = useState(false);
  const dispatch = useDispatch<AppDispatch>();
  const send = async (contact: Contact): Promise<boolean> => {
    const refuse = (error: unknown, words?: string): void => {
      const reason = textOf(error, "reason") || textOf(error, "message") || String(error);
      const delay = words ? 0 : undefined;
      dispatch(show(`${failed}: ${reason}`, FLASH_WARNING, undefined, false, delay, undefined, words));
    };
    setIsSending(true);
    const sending = call(contact);
    // Without a place to keep the call, its writer waits.
    const endWaiting = globalThis.methodsStore ? undefined : sayWhenLate(dispatch);
    try {
      if (await sentOrKept(sending)) {
        if (done) showDone(done);
        return true;
      }
      dispatch(show(STASHED));
      // The field is empty by then: they get back what they had written.
      sending.catch((error: unknown) => refuse(error, contact.note ?? contact.message));
      return true;
    } catch (error) {
      refuse(error);
      return false;
    } finally {
      endWaiting?.();
      setIsSending(false);
    }
  };
  return { send, isSending };
}

import { forgetDraft, readDraft, writeDraft } from "korvessa-ui/composers/with-redux-form/keep-draft";
import { textOf } from "korvessa-utilities/common/operation";
import { useState } from "korvessa-vendor/react";

type Lead = Readonly<{ organizationId: string; personId: string }>;

/** Under it a note on a lead is kept, wherever it was begun; or what the lead is writing to the booth themselves. */
export const leadDraftName = ({ organizationId, personId }: Lead, isByLead = false): string =>
  isByLead ? `message to booth ${organizationId}` : `note on lead ${organizationId} ${personId}`;

export const readLeadDraft = (name: string): string => textOf(readDraft(name), "note") ?? "";

/** A text that is found again after its page was left. */
export function useLeadDraft(name: string): readonly [string, (text: string) => void] {
  const [text, setText] = useState(() => readLeadDraft(name));
  const write = (next: string): void => {
    setText(next);
    if (next) writeDraft(name, { note: next });
    else forgetDraft(name);
  };
  return [text, write];
}

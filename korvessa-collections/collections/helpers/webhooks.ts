import type { NewDocument } from "korvessa-platform/collection/collection";
import type { Document, Modifier, Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { selfNamed, type ValueOf } from "korvessa-utilities/constants/table";

export const HOOK_ACTION_TYPES = selfNamed("AFTER_INSERT", "AFTER_UPDATE", "AFTER_REMOVE");

/** A write of which outside systems may want to hear. */
export type ReportedWrite = Readonly<{
  communityId: string;
  collectionName: string | null;
  hookActionType: ValueOf<typeof HOOK_ACTION_TYPES>;
  selector?: Selector | string;
  document?: NewDocument;
  previousDocument?: Readonly<Fields> | undefined;
  modifier?: Modifier;
  removedItems?: readonly Document[] | undefined;
}>;

let scheduler: ((write: ReportedWrite) => void) | undefined;

/** Says who decides which outside systems hear of a write. Until somebody does, none hears of any. */
export function scheduleWebhooksWith(schedule: ((write: ReportedWrite) => void) | undefined): void {
  scheduler = schedule;
}

let isQuiet = false;

/**
 * No outside system hears of what the function writes, or of what follows from that at once. It is for what came from
 * outside: else two systems would go on telling each other the same. The option `noWebhooks` does it for one write.
 */
export function withoutWebhooks<Result>(work: () => Result): Result {
  const before = isQuiet;
  isQuiet = true;
  try {
    return work();
  } finally {
    isQuiet = before;
  }
}

export const scheduleHook = (write: ReportedWrite): void => {
  if (!isQuiet) scheduler?.(write);
};

import { isServer } from "korvessa-platform/environment";
import { setting } from "korvessa-platform/settings";
import { logger } from "korvessa-utilities/common/console";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";

export type QrCode = Readonly<{
  _id?: string | null | undefined;
  /** What the code says. */
  content: string;
  collectionName: string;
  /** The field of the document that gets the picture's address. */
  field?: string;
}>;

let drawNow: ((code: QrCode) => void) | undefined;

/**
 * What the function writes gets its codes by `draw` in the same transaction. It is for large work: thousands of jobs,
 * each with writes of its own, would keep the servers busy and wait for each other.
 */
export function withCodesDrawnBy<Result>(draw: (code: QrCode) => void, work: () => Result): Result {
  const before = drawNow;
  drawNow = draw;
  try {
    return work();
  } finally {
    drawNow = before;
  }
}

/** Has a QR code made for a document. */
export function updateQrCodeUrl({ _id, content, collectionName, field = "qrCodeUrl" }: QrCode): void {
  if (!_id || !isServer || setting("disableQrCodeGeneration")) return;
  const target = { _id, field, collectionName };
  if (drawNow) {
    drawNow({ content, ...target });
    return;
  }
  // The content may be a link that signs somebody in: no log gets it.
  logger("jobs").debug("Scheduling QR Code Job", target);
  createJob({ type: JOB_TYPES.GENERATE_QR_CODE, params: { content, ...target } });
}

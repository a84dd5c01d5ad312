import { withoutWebhooks } from "korvessa-collections/collections/helpers/webhooks";
import { drawQrCode } from "korvessa-collections/jobs/generate-qr-code";
import { withCodesDrawnBy } from "korvessa-utilities/lib/ddp/remote/generate-qr-code";

/** How an import writes: no outside system hears of it, and what it makes needs no further jobs. */
export const atWork = <Result>(work: () => Result): Result =>
  withoutWebhooks(() => withCodesDrawnBy(drawQrCode, work));

import { QR_CODES_PATH } from "korvessa-platform/client/server-address";
import { getCollection } from "korvessa-platform/collection/registry";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import { Line } from "korvessa-platform/turns";
import { respond, respondText } from "korvessa-platform/web/respond";
import { route } from "korvessa-platform/web/routes";
import { Id, schema } from "korvessa-platform/schema/schema";
import { OFFLINE_CACHE_EXPIRE } from "korvessa-utilities/common/offline";
import { fromAddress, toAddress } from "korvessa-utilities/common/secrets";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { toBuffer } from "korvessa-vendor/qrcode";

const qrCode = schema({
  _id: Id,
  collectionName: String,
  field: { type: String, defaultValue: "qrCodeUrl" },
  content: String,
});

/**
 * Gives a record the address of its code's picture. The content travels in the address, encrypted: nobody can guess
 * the picture of a code that signs somebody in, nor have us draw a code of their own.
 */
export function drawQrCode(given: object): void {
  const { _id, collectionName, field, content } = qrCode.parse(given);
  const collection = getCollection(collectionName);
  const [document] = collection.table.find({ selector: { _id }, limit: 1 });
  if (!document) return;
  const { communityId } = document;
  const $set = { [field]: `${QR_CODES_PATH}/${toAddress(content)}` };
  collection.update(_id, { $set }, { noHooks: true, communityId });
}

handleJobs(JOB_TYPES.GENERATE_QR_CODE, ({ data }) => drawQrCode(data));

const pictures = new Line();

route("GET", `${QR_CODES_PATH}/:code`, async ({ params, headers, incoming }, response) => {
  const content = fromAddress(params["code"] ?? "");
  if (content === undefined) {
    respondText(response, 404, "There is no such code");
    return;
  }
  const body = await pictures.make(incoming, () => toBuffer(content, { scale: 8 }));
  // Badges name a record and are shown at entrances without a connection. What else is encoded signs somebody in.
  const mayBeKept = Id.regEx.test(content);
  const caching = { "Cache-Control": mayBeKept ? `max-age=${OFFLINE_CACHE_EXPIRE}` : "no-store" };
  await respond(headers, response, { type: "image/png", body, headers: caching });
});

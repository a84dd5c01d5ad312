import { hmac } from "korvessa-vendor/crypto";

export { getEpochSeconds } from "korvessa-importer/server/adapters/common/epoch-seconds";

type Signed = Readonly<{ id: string; action: string; timestamp: number; apiSecret: string }>;

export const createSignature = ({ id, action, timestamp, apiSecret }: Signed): string =>
  hmac("sha256", `${id}${action}${timestamp}`, apiSecret);

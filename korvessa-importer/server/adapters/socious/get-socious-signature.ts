import { hmac } from "korvessa-vendor/crypto";

export const getEpochSeconds = (): number => Math.floor(Date.now() / 1000);

type Signed = Readonly<{ id: string; action: string; timestamp: number; apiSecret: string }>;

export const createSignature = ({ id, action, timestamp, apiSecret }: Signed): string =>
  hmac("sha256", `${id}${action}${timestamp}`, apiSecret);

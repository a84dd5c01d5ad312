import { createHash } from "node:crypto";
import type { Device, PushMessage, PushService } from "korvessa-communication/server/services/push-service";
import { isFields } from "korvessa-platform/ejson";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { serviceAddress } from "korvessa-utilities/constants/service-address";

const PATIENCE = 30_000;

/** The service's numbers for kinds of devices, in their order. */
const DEVICE_TYPES: readonly (string | undefined)[] = ["iOS", "Android", "Amazon"];

const address = (): string => serviceAddress("pushService", "https://onesignal.com/api/v1/");

async function request(
  { apiKey }: PushMessage["app"],
  path: string,
  body?: object,
): Promise<Readonly<Record<string, unknown>>> {
  const response = await fetch(new URL(path, address()), {
    method: body ? "POST" : "GET",
    headers: { Authorization: `Basic ${apiKey}`, "Content-Type": "application/json" },
    ...(body && { body: JSON.stringify(body) }),
    signal: AbortSignal.timeout(PATIENCE),
  });
  const answer: unknown = await response.json().catch(() => undefined);
  if (response.ok && isFields(answer)) return answer;
  const reasons = JSON.stringify(memberOf(answer, "errors") ?? "no reason");
  throw new Error(`The push service has refused this: ${response.status}, ${reasons}`);
}

/** The service takes a message once for each such key, which has the form of a UUID. */
const toUuid = (key: string): string =>
  createHash("sha256")
    .update(key)
    .digest("hex")
    .replace(/^(.{8})(.{4}).(.{3}).(.{3})(.{12}).*$/, "$1-$2-4$3-8$4-$5");

async function send(message: PushMessage): Promise<string | undefined> {
  const { app, playerIds, subject, content, url, scope, imageUrl, key } = message;
  const answer = await request(app, "notifications", {
    app_id: app.appId,
    include_player_ids: playerIds,
    headings: { en: subject },
    contents: { en: content },
    data: { route: url, scope },
    ...(imageUrl && { big_picture: imageUrl, ios_attachments: { image: imageUrl } }),
    external_id: toUuid(key),
  });
  // An empty id says that none of these phones takes messages any more.
  return textOf(answer, "id") || undefined;
}

async function describeDevice(app: PushMessage["app"], playerId: string): Promise<Device> {
  const path = `players/${encodeURIComponent(playerId)}?app_id=${encodeURIComponent(app.appId)}`;
  const found = await request(app, path);
  const { device_type: type, session_count: sessionCount } = found;
  const described = {
    deviceOS: textOf(found, "device_os"),
    deviceType: typeof type === "number" ? (DEVICE_TYPES[type] ?? String(type)) : undefined,
    deviceModel: textOf(found, "device_model"),
    language: textOf(found, "language"),
    sessionCount: typeof sessionCount === "number" ? String(sessionCount) : undefined,
  };
  return Object.fromEntries(Object.entries(described).filter(([, value]) => value !== undefined));
}

/** The client of the service that brings messages to phones. Each app has an account of its own there. */
export const oneSignal: PushService = { send, describeDevice };

import { isFields } from "korvessa-platform/ejson";
import { textOf } from "korvessa-utilities/common/operation";
import { secretSetting } from "korvessa-utilities/common/secrets";
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { jwtHelper as jwt, type SignOptions } from "korvessa-vendor/jsonwebtoken";

/**
 * How this installation shows the video service who it is. This module alone knows; nobody else reads the keys.
 * The service has two kinds of credentials: older accounts sign their tokens themselves, newer ones have an account
 * id and fetch them.
 */

const SIGN_IN = serviceAddress("videoMeetingsSignIn", "https://zoom.us/oauth/token");
const PATIENCE = 15_000;
const MINUTE = 60_000;

/** The settings of the main account, and those of the account below it in which recordings are kept, if there is one. */
const keysOf = (isMainAccount: boolean) => {
  const hasSubAccount = secretSetting("apiKeys.zoom.apiKeySubAccount") !== undefined;
  const suffix = isMainAccount || !hasSubAccount ? "" : "SubAccount";
  const read = (name: string) => secretSetting(`apiKeys.zoom.${name}${suffix}`);
  return { key: read("apiKey"), secret: read("apiSecret"), accountId: read("accountId") };
};

function requireKeys(isMainAccount: boolean): Readonly<{ key: string; secret: string }> {
  const { key, secret } = keysOf(isMainAccount);
  if (!key || !secret) throw new Error("The settings apiKeys.zoom lack a key or secret of the video service");
  return { key, secret };
}

/** Whether this installation has an account at the video service at all. */
export const hasVideoAccount = (): boolean => {
  const { key, secret } = keysOf(true);
  return Boolean(key && secret);
};

export function createAppToken(lifetime: SignOptions["expiresIn"] = "1m", isMainAccount = true): string {
  const { key, secret } = requireKeys(isMainAccount);
  return jwt.sign({ iss: key }, secret, { expiresIn: lifetime });
}

type Fetched = Readonly<{ token: string; until: number }>;
const fetched = new Map<boolean, Fetched>();

async function fetchToken(accountId: string, isMainAccount: boolean): Promise<string> {
  const known = fetched.get(isMainAccount);
  if (known && known.until > Date.now()) return known.token;
  const { key, secret } = requireKeys(isMainAccount);
  const response = await fetch(SIGN_IN, {
    method: "POST",
    headers: { Authorization: `Basic ${Buffer.from(`${key}:${secret}`).toString("base64")}` },
    body: new URLSearchParams({ grant_type: "account_credentials", account_id: accountId }),
    signal: AbortSignal.timeout(PATIENCE),
  });
  const answer: unknown = await response.json().catch(() => undefined);
  const token = textOf(answer, "access_token");
  if (!response.ok || !token) throw new Error(`The video service has refused its keys (${response.status})`);
  const seconds = isFields(answer) ? Number(answer["expires_in"]) : 0;
  fetched.set(isMainAccount, { token, until: Date.now() + (seconds || 0) * 1000 - MINUTE });
  return token;
}

/** The service may end a token before its time. Answers whether there can be another one. */
export function dropToken(refused: string): boolean {
  const { accountId } = keysOf(true);
  // Somebody else may have fetched another one meanwhile.
  if (fetched.get(true)?.token === refused) fetched.delete(true);
  return accountId !== undefined;
}

/** The token that a request carries. A fetched one has the lifetime that the service gives it. */
export function accessToken({
  lifetime,
  isMainAccount = true,
}: Readonly<{ lifetime?: SignOptions["expiresIn"]; isMainAccount?: boolean }> = {}): Promise<string> {
  const { accountId } = keysOf(isMainAccount);
  if (accountId) return fetchToken(accountId, isMainAccount);
  return Promise.resolve().then(() => createAppToken(lifetime, isMainAccount));
}

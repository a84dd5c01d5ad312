import { settings } from "korvessa-platform/settings";
import { textOf } from "korvessa-utilities/common/operation";
import { secretSetting } from "korvessa-utilities/common/secrets";
import { IMAGES_FILESTACK_HOST } from "korvessa-utilities/constants/images";
import { hmac } from "korvessa-vendor/crypto";

/** How long a signed call is good for, in seconds: the service's clock may differ a little from ours. */
const GOOD_FOR = 60;
/** How long its answer may take, in milliseconds. */
const PATIENCE = 30_000;

/** The segment of an address that shows the file service what the caller may do. */
function securityTask(scopes: readonly string[]): string {
  const secret = secretSetting("filestackSecret");
  if (!secret)
    throw new Error("The setting filestackSecret is missing: calls to the file service are signed");
  const policy = JSON.stringify({ expiry: Math.floor(Date.now() / 1000) + GOOD_FOR, call: scopes });
  // Base64 for addresses, but with its padding.
  const encoded = Buffer.from(policy).toString("base64").replaceAll("+", "-").replaceAll("/", "_");
  return `security=p:${encoded},s:${hmac("sha256", encoded, secret)}`;
}

/** One signed call to the file service's processing. Any other status than 200 throws what the service says. */
export async function requestFilestackApi({
  method,
  path,
  scopes,
}: Readonly<{ method: string; path: string; scopes: readonly string[] }>): Promise<unknown> {
  const key = textOf(settings.public, "filepickerKey");
  if (!key) throw new Error("The setting public.filepickerKey of the file service is missing");
  const response = await fetch(`${IMAGES_FILESTACK_HOST}${key}/${securityTask(scopes)}${path}`, {
    method,
    signal: AbortSignal.timeout(PATIENCE),
  });
  const text = await response.text();
  if (response.status !== 200) throw new Error(text || response.statusText);
  return JSON.parse(text);
}

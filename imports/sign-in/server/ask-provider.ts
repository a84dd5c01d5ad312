/*
 * Sends one request to an outside service and returns its JSON answer as fields, or throws. The
 * address is checked first, so nothing leaves for a plain http address on another machine.
 */
import { type Fields, isFields } from "korvessa-platform/ejson";
import { textOf } from "korvessa-utilities/common/operation";

const WAIT = 10_000;

/**
 * The hostname of a URL keeps the brackets around an IPv6 address, so the pattern has them too.
 */
const ON_THIS_MACHINE = /^(localhost|127\.0\.0\.1|\[::1\])$/;

/** Secrets travel to these addresses. */
function requireEncryption(address: string): void {
  const { protocol, hostname } = new URL(address);
  if (protocol !== "https:" && !ON_THIS_MACHINE.test(hostname))
    throw new Error(`A sign-in service must be reached by https: ${address}`);
}

export type Question = Readonly<{ form?: Readonly<Record<string, string>>; authorization?: string }>;

/** Asks an outside service, by a form when there is one, and answers what it says. */
export async function askProvider(address: string, { form, authorization }: Question = {}): Promise<Fields> {
  requireEncryption(address);
  // Following a redirect could carry the form to an address that requireEncryption has not
  // checked, so a redirect fails the request.
  const response = await fetch(address, {
    headers: { Accept: "application/json", ...(authorization && { Authorization: authorization }) },
    ...(form && { method: "POST", body: new URLSearchParams(form) }),
    redirect: "error",
    signal: AbortSignal.timeout(WAIT),
  });
  // A body that is not JSON becomes undefined here, so that a parse error does not hide the
  // status.
  const answer: unknown = await response.json().catch(() => undefined);
  if (response.ok && isFields(answer)) return answer;
  throw new Error(`${address} has answered ${response.status} ${textOf(answer, "error") ?? ""}`.trim());
}

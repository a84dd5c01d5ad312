/*
 * Sends an administrator to an outside system to sign in, and handles the answer that comes back.
 * beginConnection stores an attempt and puts its key into the address as "state"; the outside
 * system returns that state to the service's route, where finishConnection exchanges it for the
 * community and the options. The service's entry in CONNECT_SERVICES does the work particular to
 * that system at both ends. The result becomes a small page, whatever the outcome.
 */
import type Community from "korvessa-collections/models/communities/community";
import { beginAttempt, endAttempt } from "korvessa-importer/server/connect/attempts";
import { CONNECT_SERVICES } from "korvessa-importer/server/connect/services";
import { describe } from "korvessa-importer/server/import/failures";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { respond } from "korvessa-platform/web/respond";
import { route } from "korvessa-platform/web/routes";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { encode } from "korvessa-vendor/html-entities";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";

/** The address at which an administrator lets a community use an outside system. It is good for an hour, and once. */
export function beginConnection(service: string, community: Community, options: Readonly<Fields>): string {
  // A plain lookup would also find inherited members such as "toString", which are no services.
  const found = Object.hasOwn(CONNECT_SERVICES, service) ? CONNECT_SERVICES[service] : undefined;
  if (!found) throw new Error(`Nobody signs in at "${service}"`);
  for (const [name, says] of Object.entries(found.needs ?? {}))
    if (!options[name]) throw new Error(`The option "${name}" is missing: ${says}`);
  const address = found.authorize(community, options);
  // The attempt is begun last, so a missing option or an authorize that throws leaves none behind.
  address.searchParams.set("state", beginAttempt({ service, communityId: community._id, options }));
  return address.href;
}

const page = (title: string, text: string): string =>
  `<!doctype html><html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${encode(title)}</title>
<style>body{font:1rem/1.5 system-ui,sans-serif;max-width:32rem;margin:15vh auto;padding:0 1rem;color-scheme:light dark}</style>
<h1>${encode(title)}</h1><p>${encode(text)}</p></html>`;

const AGAIN = "Ask for a new address to sign in at, and try again.";

/** Takes what an outside system has answered. Answers what the administrator reads, and whether it went well. */
export async function finishConnection(
  service: string,
  answer: URLSearchParams,
): Promise<Readonly<{ status: number; title: string; text: string }>> {
  // The attempt is ended before anything else is looked at, so a refusal uses it up too; hence the
  // advice to ask for a new address.
  const attempt = endAttempt(answer.get("state") ?? "", service);
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(attempt?.communityId);
  if (!attempt || !community) return { status: 400, title: "This address is no longer valid", text: AGAIN };
  const code = answer.get("code");
  // With "error=access_denied" and no description, the page reads "access_denied Ask for a new
  // address…".
  const refusal = answer.get("error_description") ?? answer.get("error");
  if (!code)
    return { status: 400, title: "Not connected", text: `${refusal ?? "There was no answer."} ${AGAIN}` };
  try {
    await CONNECT_SERVICES[service]?.connect(community, code, attempt.options);
    return {
      status: 200,
      title: "Connected",
      text: `${community.name} can now use it. You can close this page.`,
    };
  } catch (error) {
    const { errorMessage } = describe(error);
    _console.error(`${service} could not be connected to the community ${community._id}:`, errorMessage);
    return { status: 502, title: "Not connected", text: `${errorMessage} ${AGAIN}` };
  }
}

// Each route passes its own service name, so a state is redeemed under the service whose path was
// called.
if (isAdmin)
  for (const [service, { path }] of Object.entries(CONNECT_SERVICES))
    route("GET", `/${path}`, async ({ headers, query }, response) => {
      const { status, title, text } = await finishConnection(service, query);
      await respond(headers, response, { status, type: "text/html; charset=utf-8", body: page(title, text) });
    });

import { ResultCache } from "korvessa-collections/collections/helpers/result-cache";
import findScopeByHost from "korvessa-api/utils/publications/scope/helpers/connection/strategies/host";
import type Campaign from "korvessa-collections/models/communication/campaign";
import { getCollection } from "korvessa-platform/collection/registry";
import { fetchPublic } from "korvessa-platform/web/fetch-public";
import { onPage } from "korvessa-platform/web/page";
import { redirect, respond, respondText } from "korvessa-platform/web/respond";
import { route } from "korvessa-platform/web/routes";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import { CAMPAIGN_RESOURCE_URL_PARAM } from "korvessa-utilities/constants/communication/campaigns";
import { decode } from "korvessa-vendor/html-entities";

const PATH = "/campaign-image";
const LIMIT = 10 * 1024 * 1024;
const WITHIN = 15_000;

/** Pages that show a campaign ask for its pictures at the site's first page, with the address as it was written. */
const ASKED = `/?${CAMPAIGN_RESOURCE_URL_PARAM}=`;

onPage(({ request, redirect: sendTo }) => {
  if (request.url.startsWith(ASKED))
    sendTo(`${PATH}?url=${encodeURIComponent(request.url.slice(ASKED.length))}`);
});

const SOURCE = /\bsrc\s*=\s*(?:"([^"]*)"|'([^']*)')/gi;

/** One form for the ways in which an address can be written; nothing when it is none. */
const normalised = (address: string, origin: string): string | undefined =>
  URL.parse(decode(address).trim(), origin)?.href;

function* textsOf({ longFormContent: long, shortFormContent: short }: Campaign): Generator<string> {
  for (const text of [long?.content, long?.mjmlContent, long?.htmlContent, short?.content])
    if (text) yield text;
}

/** Anybody may ask for pictures, so all campaigns are read only once between two changes of them. */
const known = new ResultCache<readonly string[]>({ keyPrefix: "campaign-pictures" });

/** The pictures that the community's campaigns show. The copies that single notices are made of add none. */
function picturesOf(communityId: string, origin: string): readonly string[] {
  const written = [{ isSystem: false }, { isSystem: true, status: CAMPAIGN_STATUS.TEMPLATE }];
  const find = (): readonly string[] => {
    const campaigns = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS)
      .find({ communityId, $or: written })
      .fetch();
    const sources = campaigns.flatMap((campaign) =>
      [...textsOf(campaign)].flatMap((text) => [...text.matchAll(SOURCE)]),
    );
    return [...new Set(sources.flatMap(([, one, other]) => normalised(one ?? other ?? "", origin) ?? []))];
  };
  return known.recall({ communityId, origin }, find);
}

const isImage = (type: string): boolean => type.startsWith("image/");

/** Answers with a picture of one of the community's campaigns, wherever it lies; with no other. */
route("GET", PATH, async ({ query, headers }, response) => {
  const missing = () => respondText(response, 404, "There is no such picture");
  const { host } = headers;
  const { communityId } = findScopeByHost({ httpHeaders: { host } });
  const origin = `http://${host}`;
  const address = normalised(query.get("url") ?? "", origin);
  if (!address || !communityId || !picturesOf(communityId, origin).includes(address)) return missing();
  const { host: owner, pathname, search } = new URL(address);
  if (owner === host) return redirect(response, pathname + search);
  try {
    const { type, body } = await fetchPublic(address, { accepts: isImage, limit: LIMIT, within: WITHIN });
    return await respond(headers, response, {
      type,
      body,
      headers: {
        "Cache-Control": "private, max-age=86400",
        // A drawing can hold scripts, which must not run as ours.
        "Content-Security-Policy": "sandbox; default-src 'none'; style-src 'unsafe-inline'",
      },
    });
  } catch (error) {
    _console.warn(`The picture ${address} of a campaign could not be fetched:`, error);
    return missing();
  }
});

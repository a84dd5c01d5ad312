import findScopeByHost from "korvessa-api/utils/publications/scope/helpers/connection/strategies/host";
import { getCollection } from "korvessa-platform/collection/registry";
import { onPage } from "korvessa-platform/web/page";
import { getBaseUrlFromHeaders } from "korvessa-utilities/common/ssr";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isApp } from "korvessa-utilities/lib/app/is-app";
import { encode } from "korvessa-vendor/html-entities";

const FIELDS = { name: 1, description: 1, logoImageId: 1 } as const;

/** What messengers show of a link to an event. They run no scripts, and many of them get no other part of its page. */
if (isApp)
  onPage(({ appendToHead, request: { headers } }) => {
    const { communityId } = findScopeByHost({ httpHeaders: { host: headers.host } });
    const event =
      communityId && getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId, { fields: FIELDS });
    if (!event) return;
    const logo = getCollection(COLLECTIONS_NAMES.IMAGES).findOne(event.logoImageId ?? null)?.url;
    const site = new URL(getBaseUrlFromHeaders(headers), "http://localhost");
    const preview = {
      title: event.name,
      description: event.description,
      image: logo && URL.canParse(logo, site) ? new URL(logo, site).href : undefined,
    };
    for (const [name, value] of Object.entries(preview))
      if (value) appendToHead(`<meta property="og:${name}" content="${encode(value)}">`);
  });

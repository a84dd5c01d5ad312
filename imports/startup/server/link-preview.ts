import findScopeByHost from "korvessa-api/utils/publications/scope/helpers/connection/strategies/host";
import { findBanner } from "korvessa-collections/templates/defaults/home-banner";
import { getCollection } from "korvessa-platform/collection/registry";
import { onPage } from "korvessa-platform/web/page";
import { getBaseUrlFromHeaders } from "korvessa-utilities/common/ssr";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isApp } from "korvessa-utilities/lib/app/is-app";
import { encode } from "korvessa-vendor/html-entities";

const FIELDS = { name: 1, description: 1, logoImageId: 1 } as const;

/** Most services that show links draw no SVG. */
const isDrawn = ({ url, mimetype }: Readonly<{ url?: string; mimetype?: string | null }>): boolean =>
  Boolean(url) && !/svg/i.test(mimetype || (url ?? ""));

/** The picture that the home page opens with, else the logo. */
function findPicture(communityId: string, logoImageId: string | null | undefined): string | undefined {
  const images = getCollection(COLLECTIONS_NAMES.IMAGES);
  const ids = [textOf(findBanner(communityId), "backgroundImageId"), logoImageId];
  return ids.map((id) => images.findOne(id ?? null)).find((image) => image && isDrawn(image))?.url;
}

/** What messengers show of a link to an event. They run no scripts, and many of them get no other part of its page. */
if (isApp)
  onPage(({ appendToHead, request: { headers } }) => {
    const { communityId } = findScopeByHost({ httpHeaders: { host: headers.host } });
    const event =
      communityId && getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId, { fields: FIELDS });
    if (!event) return;
    const picture = findPicture(communityId, event.logoImageId);
    const site = new URL(getBaseUrlFromHeaders(headers), "http://localhost");
    const preview = {
      title: event.name,
      description: event.description,
      image: picture && URL.canParse(picture, site) ? new URL(picture, site).href : undefined,
    };
    for (const [name, value] of Object.entries(preview))
      if (value) appendToHead(`<meta property="og:${name}" content="${encode(value)}">`);
  });

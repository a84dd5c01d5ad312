import { getCollection } from "korvessa-platform/collection/registry";
import { enableByOfflineFeature } from "korvessa-api/api/offline/methods/bulk-fetchers/mixins/enable-by-offline";
import { ASSETS } from "korvessa-api/api/offline/methods/constants";
import type { Resource } from "korvessa-api/api/offline/methods/helpers";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const themeOf = (asset: (typeof ASSETS)[number]): string | undefined =>
  "theme" in asset ? asset.theme : undefined;

/** The pictures that lie on the community's maps. */
function overlaysOf(communityId: string): (string | null | undefined)[] {
  const maps = getCollection(COLLECTIONS_NAMES.MAPS).find({ communityId }, { fields: { overlayImageId: 1 } });
  const ids = maps.fetch().flatMap(({ overlayImageId }) => overlayImageId ?? []);
  return getCollection(COLLECTIONS_NAMES.IMAGES)
    .find({ _id: { $in: ids } }, { fields: { url: 1 } })
    .map(({ url }) => url);
}

/** The files without which a phone's screens have holes when there is no connection. */
export const fetchOfflineResourcesMethod = new ValidatedMethod<
  Readonly<Record<string, never>>,
  Readonly<{ resources: readonly Resource[] }> | undefined
>({
  name: "offline/resources",
  validate: null,
  isRead: true,
  authorizable: { loggedInOnly: false },
  mixins: [enableByOfflineFeature, scoped],
  run() {
    const { communityId, userId, isSimulation } = this;
    if (isSimulation || !communityId) return undefined;
    const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId, {
      fields: { customFont: 1, theme: 1 },
    });
    const user = userId
      ? getCollection(COLLECTIONS_NAMES.USERS).findOne(userId, { fields: { qrCodeUrl: 1 } })
      : undefined;
    const assets = ASSETS.filter((asset) => !themeOf(asset) || themeOf(asset) === community?.theme);
    const urls = [
      ...assets.map(({ src }) => src),
      ...overlaysOf(communityId),
      community?.customFont?.url,
      user?.qrCodeUrl,
    ];
    return { resources: urls.flatMap((url) => (url ? { url } : [])) };
  },
});

/*
 * Answers the addresses of the files that an app should keep for use without a connection. The
 * method gathers them from four sources: the fixed assets that fit the event's theme, the overlay
 * images of maps, the event's own font and the user's QR code. Callers who aren't logged in get
 * the list too, without a code.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { enableByOfflineFeature } from "korvessa-api/api/offline/methods/bulk-fetchers/mixins/enable-by-offline";
import { ASSETS } from "korvessa-api/api/offline/methods/constants";
import type { Resource } from "korvessa-api/api/offline/methods/helpers";
import { selectReadable } from "korvessa-api/utils/access/readable";
import { Viewer } from "korvessa-api/utils/access/viewer";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const themeOf = (asset: (typeof ASSETS)[number]): string | undefined =>
  "theme" in asset ? asset.theme : undefined;

/** The pictures of the maps that somebody may see. */
function overlaysFor(viewer: Viewer): (string | null | undefined)[] {
  // Access is decided on the maps. The images are then fetched by id alone, so a map's picture is
  // listed only if the viewer may read that map.
  const ids = selectReadable(viewer, COLLECTIONS_NAMES.MAPS, { selector: {} }).values("overlayImageId");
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
    // Assets without a theme go to every event. Themed ones need an exact match, so an event
    // without a theme gets none of them.
    const assets = ASSETS.filter((asset) => !themeOf(asset) || themeOf(asset) === community?.theme);
    const urls = [
      ...assets.map(({ src }) => src),
      ...overlaysFor(new Viewer(this, userId)),
      community?.customFont?.url,
      user?.qrCodeUrl,
    ];
    // Missing fonts, codes and image addresses are dropped here, which lets the sources above
    // yield null or undefined. Duplicates stay.
    return { resources: urls.flatMap((url) => (url ? { url } : [])) };
  },
});

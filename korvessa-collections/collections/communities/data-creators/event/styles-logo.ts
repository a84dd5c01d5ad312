/*
 * Gives the new event its own copies of the base's global style and of its two logos, then points
 * the new community at them. Both creators insert the copy first, because the community's update
 * needs the new id, and both leave the community untouched when there is nothing to copy.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import {
  baseOf,
  copyImage,
  copyOf,
} from "korvessa-collections/collections/communities/data-creators/helpers";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { pickBy } from "korvessa-vendor/lodash";

const { COMMUNITIES, STYLE_SETTINGS } = COLLECTIONS_NAMES;

/** Takes over the style that the event has named as that of all its widgets. */
export const globalStyles: Creator = (context) => {
  const { communityId: target } = context;
  const { _id: communityId, globalStyleSettingId: _id } = baseOf(context);
  const styles = getCollection(STYLE_SETTINGS);
  // The style must also belong to the base event; a reference to a style of another community
  // copies nothing.
  const [source] = _id ? styles.table.find({ selector: { _id, communityId }, limit: 1 }) : [];
  if (!source) return;
  const globalStyleSettingId = styles.insert(copyOf(source, { communityId: target }));
  getCollection(COMMUNITIES).update(target, { $set: { globalStyleSettingId } });
  logObjectCreation(`Copied global styleSettings from ${source._id}`, globalStyleSettingId);
};

export const logo: Creator = (context) => {
  const { communityId } = context;
  const base = baseOf(context);
  // An image that the base lacks gives undefined and is dropped here, so a base with a print logo
  // alone sets one field.
  const copies = pickBy({
    logoImageId: copyImage({ communityId, image: base.logoImage() })?._id,
    printLogoImageId: copyImage({ communityId, image: base.printLogoImage() })?._id,
  });
  if (Object.keys(copies).length === 0) return;
  getCollection(COMMUNITIES).update(communityId, { $set: copies });
  logObjectCreation("Copied logoImage and printLogoImage from the source community", base._id);
};

export const stylesLogo: readonly Creator[] = [globalStyles, logo];

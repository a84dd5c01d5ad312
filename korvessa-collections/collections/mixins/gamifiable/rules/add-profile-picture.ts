/*
 * Awards a profile when an update sets a picture address that differs from the previous one.
 */
import type { Award } from "korvessa-collections/collections/mixins/gamifiable/rules/award";
import type { Write } from "korvessa-collections/collections/mixins/gamifiable/rules";
import { get } from "korvessa-vendor/lodash";

export function addProfilePicture({ id, modifier, previous }: Write): Award | undefined {
  // The address may come under the dotted key or inside a whole `picture` object.
  const url: unknown = modifier.$set?.["picture.url"] ?? get(modifier.$set, ["picture", "url"]);
  return url && url !== get(previous, "picture.url") ? { profileId: id } : undefined;
}

import type { Modifier } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";
import { get } from "korvessa-vendor/lodash";

/** Whether a change switches a profile off, as forms do, without saying whether that may be. */
export const isHiding = ({ $set }: Modifier): boolean =>
  get($set, "membership._isHidden") === true && get($set, "membership.cannotBeHidden") === undefined;

/** The same change for a profile that cannot be hidden. */
export function keepingVisible(modifier: Modifier): Modifier {
  const membership = modifier.$set?.["membership"];
  const fixed = isFields(membership)
    ? { membership: { ...membership, cannotBeHidden: true } }
    : { "membership.cannotBeHidden": true };
  return { ...modifier, $set: { ...modifier.$set, ...fixed } };
}

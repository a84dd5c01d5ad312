import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";

const MEGABYTE = 1024 * 1024;
const USUAL = 20 * MEGABYTE;
const LARGE = 10 * 1024 * MEGABYTE;

type Community = Pick<RecordIn<"communities">, "isSomeFeatureEnabled">;

/** How many bytes a file may have; large ones if the flag says so, or a feature that the community has. */
export function getFileSizeLimit(
  flag: boolean | undefined,
  community?: Community,
  featureName?: keyof typeof COMMUNITY_FEATURES,
): number {
  const isEnabled = featureName && community?.isSomeFeatureEnabled(COMMUNITY_FEATURES[featureName]);
  return isEnabled || flag ? LARGE : USUAL;
}

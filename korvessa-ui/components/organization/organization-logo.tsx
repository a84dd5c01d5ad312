import { OrganizationImage } from "korvessa-ui/components/organization/organization-image";
import { Initials } from "korvessa-ui/components/shared/initials";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { isLightPicture } from "korvessa-ui/util/light-picture";
import { resizeImage } from "korvessa-utilities/common/images";
import { useState } from "korvessa-vendor/react";

type Props = Readonly<{
  profile: RecordIn<"organizations-profiles">;
  className?: string | undefined;
  "data-m"?: string | undefined;
  loading?: "lazy" | undefined;
}>;

/** Under logos that were made for dark pages. */
const DARK_GROUND = { backgroundColor: "#1f2a37" };

const SIZE = { width: 240, height: 240 };

/** An organisation's logo, or its initials while there is none that can be loaded. Its name follows. */
export function OrganizationLogo({ profile, loading, ...part }: Props) {
  const [failedUrl, setFailedUrl] = useState<string>();
  const [lightUrl, setLightUrl] = useState<string>();
  const url = profile.picture?.url ? resizeImage(profile.photoUrl(), SIZE) : undefined;
  return url && url !== failedUrl ? (
    <OrganizationImage
      {...part}
      photoUrl={url}
      loading={loading}
      alt=""
      style={url === lightUrl ? DARK_GROUND : undefined}
      onLoad={({ currentTarget }) => isLightPicture(currentTarget) && setLightUrl(url)}
      onError={() => setFailedUrl(url)}
    />
  ) : (
    <Initials {...part} names={(profile.name ?? "").split(/\s+/).slice(0, 2)} />
  );
}

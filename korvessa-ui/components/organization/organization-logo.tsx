/*
 * Chooses between an organisation's picture and its initials, and falls back to the initials when
 * loading the picture reports an error.
 */
import { OrganizationImage } from "korvessa-ui/components/organization/organization-image";
import { Initials } from "korvessa-ui/components/shared/initials";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { resizeImage } from "korvessa-utilities/common/images";
import { useState } from "korvessa-vendor/react";

type Props = Readonly<{
  profile: RecordIn<"organizations-profiles">;
  className?: string | undefined;
  "data-m"?: string | undefined;
  loading?: "lazy" | undefined;
}>;

const SIZE = { width: 240, height: 240 };

/** An organisation's logo, or its initials while there is none that can be loaded. Its name follows. */
export function OrganizationLogo({ profile, loading, ...part }: Props) {
  // Holds the address that failed, not a mere flag, so a new picture gets its own attempt.
  const [failedUrl, setFailedUrl] = useState<string>();
  // Without a picture address of its own the profile gets initials, and `photoUrl()` is not asked.
  // The initials use at most the first two words of the name: "Blue Harbor Trust" passes on "Blue"
  // and "Harbor".
  const url = profile.picture?.url ? resizeImage(profile.photoUrl(), SIZE) : undefined;
  return url && url !== failedUrl ? (
    <OrganizationImage {...part} photoUrl={url} loading={loading} alt="" onError={() => setFailedUrl(url)} />
  ) : (
    <Initials {...part} names={(profile.name ?? "").split(/\s+/).slice(0, 2)} />
  );
}

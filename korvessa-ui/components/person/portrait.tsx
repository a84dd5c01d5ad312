/*
 * Tries the picture first and falls back to initials, with the address that failed kept in state
 * to switch between them.
 */
import { PersonImage } from "korvessa-ui/components/person/person-image";
import { Initials } from "korvessa-ui/components/shared/initials";
import { DEFAULT_PROFILE_IMAGE_URL } from "korvessa-utilities/constants/people";
import { useState } from "korvessa-vendor/react";

type Props = Readonly<{
  person: Readonly<{ firstName?: string | null | undefined; lastName?: string | null | undefined }>;
  photoUrl?: string | undefined;
  className?: string | undefined;
  "data-m"?: string | undefined;
}>;

/** Somebody's picture; who has none, or one that cannot be loaded now, is shown by the initials. */
export function Portrait({ person: { firstName, lastName }, photoUrl, ...part }: Props) {
  // The address is kept, not a flag: once photoUrl changes it differs from failedUrl, so the new
  // picture gets its try.
  const [failedUrl, setFailedUrl] = useState<string>();
  const hasPicture = photoUrl && photoUrl !== DEFAULT_PROFILE_IMAGE_URL && photoUrl !== failedUrl;
  // Without a first or last name there are no initials to draw, so the image stays even after a
  // failure.
  return hasPicture || !(firstName || lastName) ? (
    <PersonImage
      {...part}
      photoUrl={photoUrl ?? DEFAULT_PROFILE_IMAGE_URL}
      loading="lazy"
      onError={() => setFailedUrl(photoUrl)}
    />
  ) : (
    <Initials {...part} names={[firstName, lastName]} />
  );
}

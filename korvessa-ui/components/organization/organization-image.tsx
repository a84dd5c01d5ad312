import { Image } from "korvessa-ui/components/image/image";
import { isLightPicture } from "korvessa-ui/util/light-picture";
import { DEFAULT_ORGANIZATION_IMAGE_URL } from "korvessa-utilities/constants/organizations";
import { useState } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

type Props = Omit<ComponentProps<typeof Image>, "src" | "srcOnError" | "onLoad" | "style"> &
  Readonly<{ photoUrl?: string | undefined }>;

/** Under logos that were made for dark pages. */
const DARK_GROUND = { backgroundColor: "#1f2a37" };

/** An organisation's picture. One that cannot be loaded gives way to the usual one. */
export function OrganizationImage({ photoUrl, ...rest }: Props) {
  const [lightUrl, setLightUrl] = useState<string>();
  return (
    <Image
      {...rest}
      src={photoUrl}
      srcOnError={DEFAULT_ORGANIZATION_IMAGE_URL}
      style={photoUrl && photoUrl === lightUrl ? DARK_GROUND : undefined}
      onLoad={({ currentTarget }) => isLightPicture(currentTarget) && setLightUrl(photoUrl)}
    />
  );
}

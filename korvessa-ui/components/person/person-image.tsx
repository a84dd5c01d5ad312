import { Image } from "korvessa-ui/components/image/image";
import { DEFAULT_PROFILE_IMAGE_URL } from "korvessa-utilities/constants/people";
import type { ComponentProps } from "korvessa-vendor/react";

type Props = Omit<ComponentProps<typeof Image>, "src" | "srcOnError"> &
  Readonly<{ photoUrl?: string | undefined }>;

/** Somebody's picture. One that cannot be loaded gives way to the usual one. */
export const PersonImage = ({ photoUrl, ...rest }: Props) => (
  <Image {...rest} src={photoUrl} srcOnError={DEFAULT_PROFILE_IMAGE_URL} />
);

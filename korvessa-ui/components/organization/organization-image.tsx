import { Image } from "korvessa-ui/components/image/image";
import { DEFAULT_ORGANIZATION_IMAGE_URL } from "korvessa-utilities/constants/organizations";
import type { ComponentProps } from "korvessa-vendor/react";

type Props = Omit<ComponentProps<typeof Image>, "src" | "srcOnError"> &
  Readonly<{ photoUrl?: string | undefined }>;

/** An organisation's picture. One that cannot be loaded gives way to the usual one. */
export const OrganizationImage = ({ photoUrl, ...rest }: Props) => (
  <Image {...rest} src={photoUrl} srcOnError={DEFAULT_ORGANIZATION_IMAGE_URL} />
);

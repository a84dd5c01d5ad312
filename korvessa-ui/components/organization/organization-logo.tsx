import { OrganizationImage } from "korvessa-ui/components/organization/organization-image";
import { Initials } from "korvessa-ui/components/shared/initials";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { resizeImage } from "korvessa-utilities/common/images";

type Props = Readonly<{
  profile: RecordIn<"organizations-profiles">;
  className?: string | undefined;
  "data-m"?: string | undefined;
  loading?: "lazy" | undefined;
}>;

const SIZE = { width: 240, height: 240 };

/** An organisation's logo, or its initials until it has uploaded one. Its name follows. */
export const OrganizationLogo = ({ profile, loading, ...part }: Props) =>
  profile.picture?.url ? (
    <OrganizationImage {...part} photoUrl={resizeImage(profile.photoUrl(), SIZE)} loading={loading} alt="" />
  ) : (
    <Initials {...part} names={(profile.name ?? "").split(/\s+/).slice(0, 2)} />
  );

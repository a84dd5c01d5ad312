import { PersonImage } from "korvessa-ui/components/person/person-image";
import { Initials } from "korvessa-ui/components/shared/initials";
import { DEFAULT_PROFILE_IMAGE_URL } from "korvessa-utilities/constants/people";

type Props = Readonly<{
  person: Readonly<{ firstName?: string | null | undefined; lastName?: string | null | undefined }>;
  photoUrl?: string | undefined;
  className?: string | undefined;
  "data-m"?: string | undefined;
}>;

/** Somebody's picture; who has none is shown by the initials. */
export const Portrait = ({ person: { firstName, lastName }, photoUrl, ...part }: Props) =>
  (photoUrl && photoUrl !== DEFAULT_PROFILE_IMAGE_URL) || !(firstName || lastName) ? (
    <PersonImage {...part} photoUrl={photoUrl ?? DEFAULT_PROFILE_IMAGE_URL} loading="lazy" />
  ) : (
    <Initials {...part} names={[firstName, lastName]} />
  );

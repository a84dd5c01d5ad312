import { useMethod } from "korvessa-ui/hooks/use-method";
import type { memberProfile } from "korvessa-ui/util/member-profile";
import { _console } from "korvessa-utilities/common/console";
import { textOf } from "korvessa-utilities/common/operation";
import type { EncryptedProfile } from "korvessa-utilities/common/url/interpolated-url";
import { useEffect } from "korvessa-vendor/react";

type Viewer = Readonly<{
  community: Readonly<{ tokenEncryptionEnabled?: boolean | null | undefined }> | null | undefined;
  communityId: string | null | undefined;
  member: ReturnType<typeof memberProfile>;
}>;

const toEncrypted = (answer: unknown): EncryptedProfile => ({
  firstName: textOf(answer, "firstName"),
  lastName: textOf(answer, "lastName"),
  fullName: textOf(answer, "fullName"),
  email: textOf(answer, "email"),
});

/** The viewer's name and address for services that share a key with the community; nothing until they have come. */
export function useEncryptedProfile({
  community,
  communityId,
  member,
}: Viewer): EncryptedProfile | undefined {
  const { call, data } = useMethod("people/profiles#getProfileEncrypted", { transform: toEncrypted });
  const personId = community?.tokenEncryptionEnabled ? member?.personId : undefined;
  // Whoever changes their name is not told to others by the old one.
  const name = member?.getFullName();
  useEffect(() => {
    if (!communityId || !personId) return;
    call({ personId, communityId }).catch((error: unknown) =>
      _console.error("The links are without the member's name:", error),
    );
  }, [call, communityId, personId, name]);
  return data;
}

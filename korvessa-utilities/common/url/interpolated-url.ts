import { interpolate } from "korvessa-utilities/common/string";

type Text = string | null | undefined;
type Member = Readonly<{ externalId?: Text }> | null | undefined;

/** What a link needs of a person's profile; the operations come with profile records. */
export type LinkProfile = Readonly<{
  personId?: Text;
  firstName?: Text;
  lastName?: Text;
  membership?: Member;
  getFullName?: () => Text;
  person?: () => Readonly<{ membership?: Member; primaryEmail?: () => Text }> | null | undefined;
}>;

export type EncryptedProfile = Readonly<{ firstName?: Text; lastName?: Text; fullName?: Text; email?: Text }>;

export type LinkOwner = Readonly<{ _id?: Text; name?: Text; externalId?: Text }>;

const encode = (text: Text): string => encodeURIComponent(text ?? "");

function personValues(profile: LinkProfile, encrypted: EncryptedProfile | undefined) {
  const person = profile.person?.();
  return {
    personid: encode(profile.personId),
    personexternalid: encode(profile.membership?.externalId),
    personmasterexternalid: encode(person?.membership?.externalId),
    // Encrypted values are made for addresses.
    personfirstname: encrypted ? encrypted.firstName : encode(profile.firstName),
    personlastname: encrypted ? encrypted.lastName : encode(profile.lastName),
    personfullname: encrypted ? encrypted.fullName : encode(profile.getFullName?.()),
    personemail: encrypted ? encrypted.email : encode(person?.primaryEmail?.()),
  };
}

/**
 * An outside link with its placeholders filled: `https://example.com/?id={personId}`. Their names are read in any
 * case; what is unknown or missing becomes the empty text. Names and addresses are escaped, so that no name can
 * change where the link leads. With `shouldEncrypt` they come only from the encrypted profile.
 */
export const interpolateUrl = (
  template: Text,
  {
    communityId,
    profile,
    owner,
    shouldEncrypt = false,
    encryptedProfile,
  }: Readonly<{
    communityId?: Text;
    profile?: LinkProfile | null | undefined;
    owner?: LinkOwner | null | undefined;
    shouldEncrypt?: boolean | null | undefined;
    encryptedProfile?: EncryptedProfile | null | undefined;
  }> = {},
): string =>
  interpolate(template, {
    communityid: encode(communityId),
    parentname: encode(owner?.name),
    parentid: encode(owner?._id),
    parentexternalid: encode(owner?.externalId),
    ...(profile ? personValues(profile, shouldEncrypt ? (encryptedProfile ?? {}) : undefined) : {}),
  });

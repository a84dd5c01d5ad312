/**
 * What is kept of a member's entry in an Azure directory, by the directory's names, and from which part of a sign-in's
 * answer it comes.
 */
export const AZURE_CLAIMS = {
  id: "oid",
  displayName: "name",
  givenName: "given_name",
  surname: "family_name",
  mail: "email",
  userPrincipalName: "preferred_username",
} as const;

export const allowlistFields: readonly string[] = Object.keys(AZURE_CLAIMS);

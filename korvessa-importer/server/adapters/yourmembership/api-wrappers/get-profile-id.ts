import {
  type Access,
  callMethod,
  elementText,
} from "korvessa-importer/server/adapters/yourmembership/api-wrappers/api-utilities";

/** The id of the member with this e-mail address; null when there is none. */
export async function getProfileId(access: Access, email: string, method?: string): Promise<string | null> {
  const call = { callId: "002", method: "Sa.People.Profile.FindID", elements: { Email: email } } as const;
  return elementText(await callMethod(access, call, "Failed to get profile id", method), "ID");
}

/*
 * Reads one member by id and flattens the answer into a single record of texts. The custom answers
 * become columns named by their codes, and the fixed fields are laid over them. A missing element
 * ends as null or an empty text, not as an error.
 */
import {
  type Access,
  callMethod,
  elementsOf,
  elementText,
} from "korvessa-importer/server/adapters/yourmembership/api-wrappers/api-utilities";
import { memberOf, textOf } from "korvessa-utilities/common/operation";

const ADDRESS = ["EmpAddrLines", "EmpCity", "EmpLocation", "EmpPostalCode", "EmpCountry"];

const joined = (texts: readonly (string | null | undefined)[]): string => texts.filter(Boolean).join(", ");

/**
 * Several values become one text without the blank ones: "a", "" and "b" give "a, b". A single
 * value stands alone, and none gives null.
 */
function valueOf(response: unknown): string | null {
  const values = elementsOf(memberOf(response, "Values"), "Value").map((value) => textOf(value, "_text"));
  return values.length > 1 ? joined(values) : (values[0] ?? null);
}

/** A member, with their answers to the organization's own questions by their codes. */
export async function getProfile(
  profileId: string,
  access: Access,
  method?: string,
): Promise<Record<string, string | null>> {
  const call = { callId: "002", method: "Sa.People.Profile.Get", elements: { ID: profileId } } as const;
  const profile = await callMethod(access, call, "Failed to get profile", method);
  const answers = elementsOf(memberOf(profile, "CustomFieldResponses"), "CustomFieldResponse").flatMap(
    (response) => {
      const code = textOf(memberOf(response, "_attributes"), "FieldCode");
      // Without a code there is no column to put the answer in, so it is dropped.
      return code ? [[code, valueOf(response)] as const] : [];
    },
  );
  // The spread comes first, so a question with the code Title can't replace the member's own
  // title.
  return {
    ...Object.fromEntries(answers),
    Title: elementText(profile, "Title"),
    Employer: elementText(profile, "Employer"),
    EmployerAddress: joined(ADDRESS.map((name) => elementText(profile, name))),
    email: elementText(profile, "EmailAddr") ?? "",
  };
}

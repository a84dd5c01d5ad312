/*
 * Checks how placeholders in an outside link are filled, escaped and, on demand, restricted to
 * encrypted data.
 */
import { expect, test } from "vitest";
import { interpolateUrl } from "korvessa-utilities/common/url/interpolated-url";

/**
 * The profile's membership and the person's have different external ids, e1 and m1, so a mix-up of
 * the two would show.
 */
const profile = {
  personId: "p1",
  firstName: "Ann",
  lastName: "Lee",
  membership: { externalId: "e1" },
  getFullName: () => "Ann & Lee",
  person: () => ({ membership: { externalId: "m1" }, primaryEmail: () => "ann@example.org" }),
};
const owner = { _id: "o1", name: "Acme", externalId: "x1" };
/**
 * Covers a name in capitals and an unknown one, which leaves nothing behind its "&".
 */
const template =
  "https://example.com/{communityId}/{PERSONID}?n={personFullName}&f={personFirstName}&e={personExternalId}.{personMasterExternalId}&o={parentId}.{parentName}.{parentExternalId}&{unknown}";

test("fills a link with the member's and the owner's data, so that a name cannot change where it leads", () => {
  // The "&" in the full name arrives as %26; unescaped it would end the parameter n and begin
  // another.
  expect(interpolateUrl(template, { communityId: "c1", profile, owner })).toBe(
    "https://example.com/c1/p1?n=Ann%20%26%20Lee&f=Ann&e=e1.m1&o=o1.Acme.x1&",
  );
});

test("shows names and addresses only encrypted where the link asks for it", () => {
  const link = "{personId} {personFirstName} {personEmail}";
  const encryptedProfile = { firstName: "q%3D%3D", email: "z%3D" };
  // Encrypted values go in as they are: escaped again, "q%3D%3D" would become "q%253D%253D". The
  // id stays readable.
  expect(interpolateUrl(link, { profile, shouldEncrypt: true, encryptedProfile })).toBe("p1 q%3D%3D z%3D");
  // Without an encrypted profile the name and address become empty instead of falling back to the
  // readable ones; only the blanks between them remain.
  expect(interpolateUrl(link, { profile, shouldEncrypt: true })).toBe("p1  ");
  expect(interpolateUrl(link, {})).toBe("  ");
});

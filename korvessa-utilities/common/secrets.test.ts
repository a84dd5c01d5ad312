/*
 * Checks that secrets survive a round trip through encryption, alone and nested, and that changed
 * ones are refused. The module under test makes its keys once per process, so a text sealed in one
 * step can be opened in a later one.
 */
import { encryptAndEncode } from "korvessa-utilities/common/encryption";
import { decrypt, decryptAll, encrypt, lookupHash } from "korvessa-utilities/common/secrets";
import { decryptAes } from "korvessa-vendor/crypto";
import { expect, test } from "vitest";

test("stored secrets are read by those who have the key, and plain ones from before as they are", () => {
  const stored = encrypt("pässword");
  expect(stored).not.toContain("ssword");
  expect(encrypt("pässword")).not.toBe(stored);
  expect(decrypt(stored)).toBe("pässword");
  expect(encrypt(stored)).toBe(stored);
  expect(decrypt("plain")).toBe("plain");
  const lastSeen = new Date();
  expect(decryptAll({ name: "a", tokens: [{ token: stored }], lastSeen })).toEqual({
    name: "a",
    tokens: [{ token: "pässword" }],
    lastSeen,
  });
});

test("a changed secret is refused, and a text that only looks encrypted is a secret like others", () => {
  const stored = encrypt("password");
  // The last character becomes "A", or "Q" where it was "A", so the text differs on every run. The
  // mark in front stays, or decrypt would take the text for a plain one.
  expect(() => decrypt(stored.replace(/.$/, (last) => (last === "A" ? "Q" : "A")))).toThrow("secretsKey");
  // This begins with the mark but cannot be unsealed, so encrypt seals it; stored as it was,
  // decrypt would throw.
  expect(decrypt(encrypt("sealed:abc"))).toBe("sealed:abc");
});

test("equal secrets are found by equal hashes, which tell nothing of them", () => {
  expect(lookupHash("token")).toBe(lookupHash("token"));
  expect(lookupHash("token")).not.toBe(lookupHash("Token"));
});

test.each(["key", encrypt("key")])(
  "%# outside services read personal data, however their key is stored",
  (key) => {
    expect(decryptAes(decodeURIComponent(encryptAndEncode("Ada", key)), "key")).toBe("Ada");
  },
);

import { encryptAndEncode } from "korvessa-utilities/common/encryption";
import { decipher, decipherAll, encipher, lookupHash } from "korvessa-utilities/common/secrets";
import { decryptAes } from "korvessa-vendor/crypto";
import { expect, test } from "vitest";

test("stored secrets are read by those who have the key, and plain ones from before as they are", () => {
  const stored = encipher("pässword");
  expect(stored).not.toContain("ssword");
  expect(encipher("pässword")).not.toBe(stored);
  expect(decipher(stored)).toBe("pässword");
  expect(encipher(stored)).toBe(stored);
  expect(decipher("plain")).toBe("plain");
  const lastSeen = new Date();
  expect(decipherAll({ name: "a", tokens: [{ token: stored }], lastSeen })).toEqual({
    name: "a",
    tokens: [{ token: "pässword" }],
    lastSeen,
  });
});

test("a changed secret is refused, and a text that only looks enciphered is a secret like others", () => {
  const stored = encipher("password");
  expect(() => decipher(stored.replace(/.$/, (last) => (last === "A" ? "Q" : "A")))).toThrow("secretsKey");
  expect(decipher(encipher("sealed:abc"))).toBe("sealed:abc");
});

test("equal secrets are found by equal hashes, which tell nothing of them", () => {
  expect(lookupHash("token")).toBe(lookupHash("token"));
  expect(lookupHash("token")).not.toBe(lookupHash("Token"));
});

test.each(["key", encipher("key")])(
  "%# outside services read personal data, however their key is stored",
  (key) => {
    expect(decryptAes(decodeURIComponent(encryptAndEncode("Ada", key)), "key")).toBe("Ada");
  },
);

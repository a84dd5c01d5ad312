/*
 * Pins down what the organisation schemas make of plain objects, without a store. Cleaning fills
 * in defaults and, on an insert, drops virtual fields; validation is read through `refusalOf`,
 * which gives the faults as one string, or through the message that `validate` throws.
 */
import type { Schema } from "korvessa-platform/schema/schema";
import { refusalOf } from "korvessa-platform/schema/testing";
import { expect, test } from "vitest";
import { organizationMembershipSchema } from "./membership";
import organizationSchema from "./organization";
import organizationProfileSchema from "./profile";
import { organizationTalkNowSchema } from "./talk-now";

const ID = "aaaaaaaaaaaaaaaaa";
const profile = { organizationId: ID, communityId: ID };

test("a new organisation is visible, and a booth's name is for hooks only", () => {
  const given = { ...profile, _locationIdOrName: "Hall 3", name: "Acme" };
  expect(organizationProfileSchema.clean(given)).toMatchObject(given);
  // Only the kind of write differs from the call above: an insert loses the virtual
  // `_locationIdOrName` and gains the defaults.
  expect(organizationProfileSchema.clean(given, { write: "insert" })).toEqual({
    ...profile,
    name: "Acme",
    membership: { isVisible: true },
    activesCount: 0,
    passivesCount: 0,
  });
});

// 300 letters still fit a name and 301 don't. Faults of given fields stand before required fields
// that are absent, and the string is compared whole.
test.each<[Schema<object>, object, string]>([
  [organizationSchema, { accountId: ID, name: "a".repeat(300), normalizedName: "a".repeat(300) }, ""],
  [
    organizationSchema,
    { name: "a".repeat(301), normalizedName: "a".repeat(301), membership: { externalId: "a".repeat(51) } },
    "name: maxString, normalizedName: maxString, membership.externalId: maxString, accountId: required",
  ],
  [
    organizationProfileSchema,
    { ...profile, activesCount: -1, passivesCount: -1 },
    "activesCount: minNumber, passivesCount: minNumber",
  ],
  [organizationMembershipSchema, profile, "personId: required"],
  [organizationTalkNowSchema, {}, "organizationId: required, personId: required, communityId: required"],
])("%# records out of bounds or without their owners are refused", (described, given, refusal) => {
  expect(refusalOf(described, given)).toBe(refusal);
});

test("a name that is too long is refused once, though it has a copy", () => {
  const named = { accountId: ID, membership: {}, name: "A".repeat(301), normalizedName: "a".repeat(301) };
  // Both fields break the limit of 300, but the pattern allows no full stop before the message
  // ends, so a second sentence about the copy would fail here.
  expect(() => organizationSchema.validate(named)).toThrow(/^This name is too long[^.]+$/);
});

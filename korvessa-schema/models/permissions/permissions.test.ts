/*
 * Checks the schemas of permission rules and roles in two ways: a table pairs documents with the
 * refusals expected of them, and one test takes a rule through a collection in the test store. The
 * shared `rule` has a community, a source and a target but neither `can` nor `cannot`, so the
 * cases add the list that they are about.
 */
import { testStore } from "korvessa-platform/store/testing";
import type { Schema } from "korvessa-platform/schema/schema";
import { SchemaCollection } from "korvessa-schema/schema-collection";
import { refusalOf } from "korvessa-platform/schema/testing";
import { expect, test } from "vitest";
import permissionSchema from "./permission";
import roleSchema from "./role";

const ID = "aaaaaaaaaaaaaaaaa";
const rule = { communityId: ID, sourceIds: [ID], targetIds: [ID] };

// An empty refusal means that the document is accepted. With neither list both are reported, but
// with both only `can` is, since `exclusiveWith` stands on that side alone.
test.each<[Schema<object>, object, string]>([
  [permissionSchema, { ...rule, can: ["read"], group: "pages", when: "owner", onId: ID }, ""],
  [permissionSchema, { ...rule, cannot: ["read", "destroy"] }, ""],
  [permissionSchema, rule, "can: required, cannot: required"],
  [permissionSchema, { ...rule, can: ["read"], cannot: ["update"] }, "can: notAllowed"],
  [permissionSchema, { ...rule, can: ["own"] }, "can.0: notAllowed"],
  [
    permissionSchema,
    { communityId: ID, can: ["read"], sourceIds: [] },
    "sourceIds: minCount, targetIds: required",
  ],
  [roleSchema, { communityId: ID }, "name: required"],
  [roleSchema, { communityId: ID, labelId: ID }, ""],
])(
  "%# a rule allows or forbids, somebody something; a role has a name or a label",
  (described, given, refusal) => {
    expect(refusalOf(described, given)).toBe(refusal);
  },
);

test("a rule turns into its opposite in one write", () => {
  testStore();
  const permissions = new SchemaCollection("permissions");
  permissions.attachSchema(permissionSchema);
  const id = permissions.insert({ ...rule, can: ["read"] });
  expect(() => permissions.update(id, { $unset: { can: "" } })).toThrow("Can: Required");
  // Both operators have to go in one write: `$unset` alone would leave a rule with neither list,
  // which is refused just above.
  permissions.update(id, { $set: { cannot: ["read"] }, $unset: { can: "" } });
  expect(permissions.findOne(id)).toEqual({ _id: id, ...rule, cannot: ["read"] });
});

/*
 * Tests the short field descriptions, the schema validator, the submit handler and the check for
 * required fields. The first two tests share the schema `person`, which mixes plain types with
 * `Fields` and has a nested field, so that errors can be seen to nest like the values.
 */
import { expect, test, vi } from "vitest";
import { MethodError } from "korvessa-platform/errors";
import { schema } from "korvessa-platform/schema/schema";
import { dateInterval } from "korvessa-schema/types/helpers/interval";
import { Fields } from "korvessa-utilities/schema";
import { buildSchemaValidator, buildSubmit, requiredFieldValidation } from "korvessa-utilities/ui/forms/form";

const person = schema({
  name: String,
  homepage: Fields.URL(),
  managerId: Fields.Id({ label: "Manager" }),
  size: Fields.Number({ min: 2, optional: false }),
  isActive: Fields.Boolean({ defaultValue: true }),
  extra: Fields.Any({ optional: true }),
  address: Object,
  "address.city": String,
});

test("short field descriptions say what they accept", () => {
  type Person = typeof person.document;
  const given: Person = { name: "a", size: 2, address: {}, extra: { free: [1] } };
  expect(person.errors({ ...given, address: { city: "x" } })).toEqual([]);
  // `Fields.Boolean` keeps nothing of its options but `optional`, so the default of `true` never
  // reaches the schema.
  expect(person.clean({ ...given })).not.toHaveProperty("isActive");
  // `short` doesn't match the id pattern, and an array is none of the types that `Any` takes.
  // Sorting makes the order of the errors irrelevant.
  expect(
    person
      .errors({ ...given, address: { city: "x" }, managerId: "short", extra: [] })
      .map(({ name }) => name)
      .sort(),
  ).toEqual(["extra", "managerId"]);
});

test("a form's errors have the shape of its values", () => {
  const validate = buildSchemaValidator(person, true);
  // The text `1` is read as a number, or `size` would not fail by its minimum of 2. An empty city
  // counts as missing.
  expect(validate({ name: "  Ada ", size: "1", homepage: "nowhere", address: { city: "" } })).toEqual({
    size: "Must be at least 2",
    homepage: "Must be a valid URL",
    address: { city: "Required" },
  });
  // A key that the schema doesn't know gives no error here.
  expect(validate({ name: "Ada", size: 3, address: { city: "London" }, unknown: 1 })).toEqual({});
  const period = buildSchemaValidator(schema(dateInterval()));
  expect(period({ startsAt: new Date(2), endsAt: new Date(1) })).toEqual({
    endsAt: "Must come after the start",
  });
});

test.each([
  ["calls the callbacks", true],
  ["only settles its promise", false],
])("a submit handler tells how an action ended that %s", async (_, calls) => {
  const onSuccess = vi.fn();
  const onError = vi.fn();
  const error = new MethodError("not-allowed", "Invalid/Expired token");
  const submit = buildSubmit(
    ({ token }: { token: string }, callbacks) =>
      async () => {
        if (token !== "good") {
          if (calls) callbacks.onError(error);
          throw error;
        }
        if (calls) callbacks.onSuccess("done");
        return "done";
      },
    { onSuccess, onError },
  );
  const dispatch = (action: () => Promise<string>) => action();
  await expect(submit({ token: "good" }, dispatch)).resolves.toBe("done");
  // With `calls` true the action reports twice, by callback and by promise, yet the handler may
  // pass it on only once.
  expect(onSuccess).toHaveBeenCalledExactlyOnceWith("done");
  await expect(submit({ token: "bad" }, dispatch)).rejects.toBe(error);
  // The error's reason becomes `_error`, and the error itself stays available as `cause`.
  expect(onError).toHaveBeenCalledExactlyOnceWith({ _error: "Invalid/Expired token", cause: error });
});

test("a required field refuses what is empty, not what is false or zero", () => {
  // A text of nothing but blanks and an empty list count as empty too.
  expect([undefined, null, "", " ", []].map(requiredFieldValidation)).toEqual(Array(5).fill("Required"));
  expect([0, false, "a", ["a"]].map(requiredFieldValidation)).toEqual(Array(4).fill(undefined));
});

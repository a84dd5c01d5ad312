/*
 * Builds the collection of test runs from a stored base and the hooks mixin, enters its type in
 * the platform's registry and shares one instance, made as the module loads.
 */
import { stored } from "korvessa-collections/collections/helpers/stored";
import hooks from "korvessa-collections/collections/mixins/hooks";
import { mix } from "korvessa-collections/helpers/mix";
import Test from "korvessa-collections/models/test";
import testSchema from "korvessa-schema/models/test";

/** Runs of automated tests against a running system. */
class Tests extends mix(stored({ name: "tests", schema: testSchema, record: Test }), hooks) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    tests: Tests;
  }
}

export const TestsCollection = new Tests();

export default TestsCollection;

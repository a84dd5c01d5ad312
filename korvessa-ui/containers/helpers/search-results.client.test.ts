/*
 * Checks that `resultIdOf` treats readers who ask about themselves alike and keeps apart those who
 * ask about someone else.
 */
import { afterAll, expect, test } from "vitest";
import { resultIdOf } from "korvessa-ui/containers/helpers/search-results";
import { provideStoreScope } from "korvessa-utilities/lib/scope/client-scope";

afterAll(() => provideStoreScope(() => undefined));

test("all who follow a list for themselves share its answer, and nobody gets that of another person's list", () => {
  const ask = (reader: string, personId: string): string => {
    provideStoreScope(() => ({ personId: reader }));
    return resultIdOf("messages", { forumId: "chat", personId });
  };
  // Each asks about themselves, so both ids are made with `personId` "own".
  expect(ask("maya", "maya")).toBe(ask("tomas", "tomas"));
  expect(ask("maya", "maya")).not.toBe(ask("maya", "tomas"));
  expect(ask("maya", "grace")).not.toBe(ask("maya", "tomas"));
});

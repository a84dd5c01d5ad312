/*
 * Checks what the three address patterns find in ordinary text, then times them on long repetitive
 * input that would expose heavy backtracking.
 */
import { shortest } from "korvessa-platform/testing/measuring";
import { expect, test } from "vitest";
import { EMAIL_REGEX, URL_REGEX, URL_REGEX_SOFT } from "./url";

test.each([
  ["see https://player.example.com/watch?v=1&t=2s.", ["https://player.example.com/watch?v=1&t=2s."]],
  [
    "example.org, or http://user:pw@my-host.example.org:8080/x",
    ["example.org", "http://user:pw@my-host.example.org:8080/x"],
  ],
  ["münchen.example and 8.8.8.8/dns", ["münchen.example", "8.8.8.8/dns"]],
  ["10.0.0.1 127.0.0.1 192.168.1.1 172.16.0.9 169.254.1.1 224.1.1.1", null],
  ["no address, 12.5 or a.b1 or -x-", null],
])("finds the web addresses in %j", (text, found) => {
  expect(text.match(URL_REGEX)).toEqual(found);
});

test.each([
  ["go to www.example.com/a-b/c?x=1#top now", ["www.example.com/a-b/c?x=1#top"]],
  ["ftp://files.example.museum or example.com?", ["ftp://files.example.museum", "example.com"]],
  ["file.text and example.comet", null],
])("finds the typed addresses in %j", (text, found) => {
  // A query needs at least one character after its question mark, so "example.com?" yields the
  // host alone. "example.comet" fails because a letter follows "com".
  expect(text.match(URL_REGEX_SOFT)).toEqual(found);
});

test("finds e-mail addresses", () => {
  expect("Ann <ann.o'neil+x@mail.example.org>, bob@localhost; @nobody".match(EMAIL_REGEX)).toEqual([
    "ann.o'neil+x@mail.example.org",
    "bob@localhost",
  ]);
});

test.each(["a", ":", "a:", "a.", "a-", "-", "a@", "1.", "http://", "a:a@", "::a", "a.b-", "a.co/", "/"])(
  "answers soon on 10,000 characters of %j",
  (piece) => {
    const hostile = `a${piece.repeat(10_000 / piece.length)}`;
    const search = () => {
      for (const pattern of [URL_REGEX, URL_REGEX_SOFT, EMAIL_REGEX]) hostile.match(pattern);
    };
    expect(shortest(search, 50)).toBeLessThan(50);
  },
);

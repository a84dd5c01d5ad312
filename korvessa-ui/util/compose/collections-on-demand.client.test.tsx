/*
 * Checks that a component may ask for a collection before the code that creates it has run. The
 * same count is drawn in two ways, inside a mapper and straight in a view, and both have to end at
 * "0" without an error.
 */
import { Cache } from "korvessa-platform/cache/cache";
import { Collection } from "korvessa-platform/collection/collection";
import { getCollection, loadCollectionsBy } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { openPage } from "korvessa-ui/testing";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { Suspense } from "korvessa-vendor/react";
import { expect, test, vi } from "vitest";

type Counted = Readonly<{ count: number }>;

const Count = ({ count }: Counted) => <p>{count}</p>;
const InMapper = (name: string) =>
  composeWithTracker((_: object, onData: OnData<Counted>) =>
    onData(null, { count: getCollection(name).find({}).count() }),
  )(Count);
/**
 * Here nothing catches the promise before React does, so the `Suspense` around the screen has to
 * wait for it.
 */
const InView = (name: string) => () => <Count count={getCollection(name).find({}).count()} />;

test.each([
  ["a container", InMapper],
  ["a view", InView],
])("%s that asks for a collection waits until its code has come", async (name, make) => {
  keepDocumentsIn(new Cache());
  let isHere = false;
  // The delay lets the first drawing happen while the collection is still absent.
  const load = vi.fn(async () => {
    await new Promise((resolve) => setTimeout(resolve, 10));
    isHere = true;
    new Collection(name);
  });
  // Once `isHere` is set there is nothing left to load, so an unregistered name ends in an error
  // instead of another wait.
  loadCollectionsBy(() => (isHere ? undefined : load()));
  const Screen = make(name);
  const { page, draw, close } = openPage();
  draw(
    <Suspense fallback="…">
      <Screen />
    </Suspense>,
  );
  expect(page.textContent).not.toBe("0");
  await vi.waitFor(() => expect(page.textContent).toBe("0"));
  expect(() => getCollection("unknown")).toThrow('There is no collection "unknown"');
  close();
});

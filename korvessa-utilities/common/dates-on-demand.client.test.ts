/*
 * Catches the promise that the first call throws, as `Suspense` would, waits for it and asks
 * again, which must then succeed.
 */
import { datesOnDemand } from "korvessa-utilities/common/dates-on-demand";
import { expect, test } from "vitest";

test("a page waits for the date library when something first asks for it", async () => {
  const ask = async () => datesOnDemand().utc("2027-05-12T07:00Z").format("H:mm");
  const arrival = await new Promise((resolve) => {
    try {
      datesOnDemand();
    } catch (promise) {
      resolve(Promise.resolve(promise).then(ask));
    }
  });
  expect(arrival).toBe("7:00");
});

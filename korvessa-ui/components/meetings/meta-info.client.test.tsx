/*
 * Draws the details of one stored meeting twice, once plain and once with a cancellation date, and
 * checks whether adding it to a calendar is offered. The meeting goes through the collection,
 * since the component calls a method on it.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections";
import { getCollection } from "korvessa-platform/collection/registry";
import { MeetingMetaInfo } from "korvessa-ui/components/meetings/meta-info";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import { openPage } from "korvessa-ui/testing";
import { IntlProvider } from "korvessa-vendor/react-intl";
import { expect, test } from "vitest";

test.each([
  ["a meeting can be taken over into one's own calendar", {}, true],
  ["not one that is called off", { canceledAt: new Date() }, false],
])("%s", (_, more, isOffered) => {
  openCache();
  const { page, draw, close } = openPage(store);
  getCollection("communities").table.insert({ _id: "fair", timeZone: "UTC" });
  const time = { startsAt: new Date(), hasStartDate: true, hasStartTime: true };
  // What the row adds comes last, so it is laid over the common fields.
  getCollection("meetings").table.insert({ _id: "talk", communityId: "fair", ...time, ...more });
  const meeting = getCollection("meetings").findOne("talk") ?? expect.fail();
  draw(
    <IntlProvider locale="en">
      <MeetingMetaInfo meeting={meeting} styleName={styleNameDefault} />
    </IntlProvider>,
  );
  // This shows that the line of the start was drawn, so a missing calendar entry can't come from
  // an empty page.
  expect(page.textContent).toContain(" on ");
  expect(page.textContent?.includes("Add to Calendar")).toBe(isOffered);
  close();
});

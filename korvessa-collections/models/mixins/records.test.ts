/*
 * Checks the mixins for copies, formatted dates and places on small classes made here, without any
 * stored collection. Page has a duplicate of its own beneath the mixins, which shows how the two
 * work together, and Place takes any fields, so that each case can set just what it needs.
 */
import { randomId } from "korvessa-platform/random";
import { mix } from "korvessa-collections/helpers/mix";
import { type Duplicate, duplicable } from "korvessa-collections/models/mixins/duplicable";
import formattedTimestamps from "korvessa-collections/models/mixins/formatted-timestamps";
import hasLocation from "korvessa-collections/models/mixins/has-location";
import { recordOf } from "korvessa-collections/models/record";
import sampleData from "korvessa-schema/types/sample-data";
import { schema } from "korvessa-platform/schema/schema";
import timestamps from "korvessa-schema/types/timestamps";
import { expect, test } from "vitest";

const pageSchema = schema({ name: String, tags: Array, "tags.$": String })
  .extend(timestamps)
  .extend(sampleData);

class Page extends mix(
  class extends recordOf(pageSchema) {
    /**
     * The mixin's duplicate runs first and hands its copy down to this one, which is why the test
     * can pass undefined as the copy and still get a full record.
     */
    duplicate(copy: Duplicate, { suffix }: Readonly<{ suffix?: string }>): Duplicate {
      return { ...copy, name: `${this.name}${suffix}` };
    }
  },
  duplicable,
  formattedTimestamps(),
) {}

test("a copy is a new record of its own, finished by its class", () => {
  const createdAt = new Date("2030-05-01T12:00Z");
  const page = new Page({ _id: randomId(), name: "Home", tags: ["a"], createdAt, isSample: true });
  const copy = page.duplicate(undefined, { suffix: " 2" });
  expect(copy).toEqual({ _id: expect.any(String), name: "Home 2", tags: ["a"] });
  // The copy must have a new id and an array of its own, or a change to its tags would reach the
  // first page too.
  expect([copy._id === page._id, copy["tags"] === page.tags]).toEqual([false, false]);
  expect([page.createdAtWithFormat("YYYY-MM-DD"), page.updatedAtWithFormat()]).toEqual(["2030-05-01", ""]);
});

test("a record's own fields never hide what it can be asked", () => {
  const page = new Page({
    _id: randomId(),
    name: "Home",
    tags: [],
    createdAtWithFormat: "x",
    constructor: "y",
  });
  // The text x given under the method's name does not replace the method, which answers with an
  // empty string because the page has no createdAt.
  expect([page.createdAtWithFormat(), page.constructor]).toEqual(["", Page]);
});

class Place extends mix(
  class {
    constructor(
      readonly fields: object,
      readonly isOnline = false,
    ) {
      Object.assign(this, fields);
    }
    isVirtual(): boolean {
      return this.isOnline;
    }
  },
  hasLocation(),
) {}

// No case has a locationId, so no collection is asked. The third and fourth differ only in
// enabledForZEMLO, without which the mode WEBINAR is passed over for Pre-recorded.
test.each([
  [new Place({}), ""],
  [new Place({ isTradeShow: true }), "Trade Show"],
  [new Place({ meetingZEMLOMode: "WEBINAR" }, true), "Pre-recorded"],
  [new Place({ meetingZEMLOMode: "WEBINAR", enabledForZEMLO: true }, true), "Webinar"],
])("%# what takes place on the net says how", (place, name) => {
  expect(place.locationName()).toBe(name);
});

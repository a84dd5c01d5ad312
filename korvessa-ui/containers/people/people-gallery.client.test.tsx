/*
 * Checks that a gallery of people is sorted, paged and narrowed to a meeting, by reading the props
 * that `peopleGalleryData` brings. Each test puts a step in front that supplies a `contextId`. The
 * two ids differ, so the limit and page set in the first test do not reach the table of the
 * second.
 */
import { routes } from "imports/routes/routes";
import store from "imports/ui/store";
import AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { peopleGalleryData } from "korvessa-ui/containers/people/people-gallery";
import { visitWithPage } from "korvessa-ui/containers/testing/member";
import { push } from "korvessa-ui/router/actions";
import { settle } from "korvessa-ui/testing";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { callOperation } from "korvessa-utilities/common/operation";
import { expect, test, vi } from "vitest";

const event = await visitWithPage();
const { show } = event;

const communityId = event.id("communityId");
window.appRouter = AppRouter.create({ store, routes });

test("a gallery shows its first page, by last name, and opens the next", async () => {
  const last = show(
    compose(
      adds("gallery", () => ({ contextId: "first" })),
      peopleGalleryData,
    ),
    {
      communityId,
    },
  );
  const people = {
    profiles: ["A", "B", "C", "D", "E", "F", "G", "H", "I", "J"],
    profilesCount: 10,
    limit: 20,
  };
  await vi.waitFor(() => expect(last()).toMatchObject(people));
  // A limit of 4 leaves A to D on the page, while the count stays 10: it is the number of all
  // people found.
  settle(() => callOperation(last(), "onLimit", 4));
  await vi.waitFor(() => expect(last()).toMatchObject({ profiles: ["A", "B", "C", "D"], profilesCount: 10 }));
  // Skipping 4 begins with the fifth, E, and the limit of 4 set before still holds, so the page
  // ends with H.
  settle(() => callOperation(last(), "onScan", { skip: 4 }));
  await vi.waitFor(() => expect(last()).toMatchObject({ profiles: ["E", "F", "G", "H"] }));
});

test("on a meeting's page it shows who takes part", async () => {
  // B alone is given the meeting, so the terms for its page leave one person of the ten.
  await event.change("people-profiles", event.id("B"), "meetingsIds", [event.id("talk")]);
  store.dispatch(push(`/meetings/${event.id("talk")}`));
  const last = show(
    compose(
      adds("gallery", () => ({ contextId: "second" })),
      peopleGalleryData,
    ),
    {
      communityId,
    },
  );
  const people = { meeting: "talk", profiles: ["B"], profilesCount: 1 };
  await vi.waitFor(() => expect(last()).toMatchObject(people));
});

/*
 * Draws several select fields and the address field against a prepared event, and checks what they
 * offer and what they report. The tests share one page and one store, set up once at the top and
 * taken down after the last test. Most steps write into a field or click, then wait until the
 * expected texts are there.
 */
import store from "imports/ui/store";
import { getCollection } from "korvessa-platform/collection/registry";
import { settings } from "korvessa-platform/settings";
import Address from "korvessa-ui/components/forms/fields/address/address";
import { LabelSelect } from "korvessa-ui/components/forms/fields/label-select/label-select";
import { PersonSelect } from "korvessa-ui/components/forms/fields/person-select/person-select";
import { controlsOf } from "korvessa-ui/components/forms/testing";
import { MeetingSelect } from "korvessa-ui/components/meetings/meeting-select";
import { visitEvent } from "korvessa-ui/containers/testing/event-site";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { openPage, settle } from "korvessa-ui/testing";
import { useState } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";
import { afterAll, expect, test, vi } from "vitest";

/** The emulated page has no sizes. */
class NoSizes {
  /**
   * None of these methods does anything, so no size is ever reported to whoever observes.
   */
  observe(): void {}
  unobserve(): void {}
  disconnect(): void {}
}
vi.stubGlobal("ResizeObserver", NoSizes);
vi.stubGlobal("CSSRuleList", NoSizes);

/**
 * Signing in and setting the community scope happen before any test draws, as the fields are drawn
 * with this store.
 */
const { id, change, signInAs, leave } = await visitEvent();
await signInAs("A");
getCollection("communities").table.insert({ _id: id("communityId"), timeZone: "UTC" });
store.dispatch({ type: "AUTH_SET_SCOPE", payload: { communityId: id("communityId") } });
const { page, draw, close } = openPage(store);
const { write, click } = controlsOf(page);
afterAll(() => {
  close();
  leave();
});

const online = (children: ReactNode) => draw(<OfflineContext value>{children}</OfflineContext>);

/**
 * Tries again until the texts agree in number and order. A string counts as a pattern, so "Red"
 * would also match a longer text that contains it.
 */
const offered = (selector: string, texts: readonly (string | RegExp)[]) =>
  vi.waitFor(() => {
    settle();
    const found = Array.from(document.querySelectorAll(selector), ({ textContent }) => textContent);
    expect(found).toEqual(texts.map((text) => expect.stringMatching(text)));
  });

const OPTION = ".ant-select-item-option-content";

test("of many people one looks for some by name, and keeps who was chosen before", async () => {
  // Two people with the same first name show that the later search for "kim c" narrows by more
  // than that name.
  await Promise.all(["C", "E"].map((letter) => change("people-profiles", id(letter), "firstName", "Kim")));
  const chosen = vi.fn();
  const People = () => {
    // The second id belongs to nobody, and has to stay among the chosen as "Unknown person" rather
    // than vanish.
    const [value, setValue] = useState<unknown>([id("person B"), "removedPerson2345"]);
    const take = (ids: unknown): void => {
      setValue(ids);
      chosen(ids);
    };
    return (
      <PersonSelect
        name="speakers"
        mode="multiple"
        defaultActive
        excludeIds={[id("person D")]}
        value={Array.isArray(value) ? value.map(String) : []}
        onChange={take}
      />
    );
  };
  online(<People />);
  await offered(".ant-select-selection-item", ["B", "Unknown person"]);
  // Person D is missing here because of excludeIds, while B stays on offer although already
  // chosen.
  await offered(OPTION, ["B", "Kim C", "Kim E"]);
  write("input", "kim c");
  await offered(OPTION, ["Kim C"]);
});

test("a meeting is shown by its name also when nobody has searched for it", async () => {
  const setMeetingId = vi.fn();
  online(<MeetingSelect meetingId={id("past")} setMeetingId={setMeetingId} />);
  // Nothing has been written yet, so the name has to come from the meetingId alone.
  await offered(".ant-select", ["Past"]);
  write("input", "tal");
  await offered(OPTION, ["Talk"]);
});

test("labels are those of their set, and one takes the place of the other unless several are allowed", async () => {
  const onChange = vi.fn();
  online(
    <LabelSelect labelSetId={id("tracks")} value={[{ key: id("red"), value: "Red" }]} onChange={onChange} />,
  );
  await offered("ul .arp_label-list-text", ["Red"]);
  click(".arp_input-wrap");
  await offered(".arp_dropdown .arp_label-list-text", ["Red", "Blue"]);
  write(".arp_input", "bl");
  await offered(".arp_dropdown .arp_label-list-text", [/Blue/]);
  click(".arp_dropdown .arp_label-list-item");
  // Blue alone is reported: Red was the value before and is replaced, since the field was not told
  // to allow several.
  expect(onChange).toHaveBeenCalledExactlyOnceWith([{ key: id("blue"), value: "Blue", color: "#0000ff" }]);
});

test("a place that is typed while the map service is away is kept as it was typed", async () => {
  // This key ends up in the script's address, by which the test finds the script below.
  Object.assign(settings.public, { googleMapsKey: "key" });
  vi.spyOn(console, "warn").mockReturnValue(undefined);
  const kept = vi.fn();
  draw(<Address onChange={kept} />);
  await vi.waitFor(() => {
    settle();
    expect(page.querySelector("input")).not.toBeNull();
  });
  write("input", "Pier 7");
  // expect.fail throws while the script is not on the page, which makes waitFor try again.
  const script = await vi.waitFor(() => document.querySelector('script[src*="key=key"]') ?? expect.fail());
  // Stands for a map service that cannot be loaded.
  script.dispatchEvent(new Event("error"));
  await vi.waitFor(() => {
    settle();
    expect(kept).toHaveBeenLastCalledWith("Pier 7");
  });
  // After the failure, typing is reported at once, so no waiting is needed here.
  write("input", "Pier 72");
  expect(kept).toHaveBeenLastCalledWith("Pier 72");
});

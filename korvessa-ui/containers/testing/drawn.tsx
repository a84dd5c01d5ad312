/*
 * Draws a container around a view that renders nothing and only notes its props, so a test can
 * check the data without the real component. Each draw returns a function that reads the latest
 * note.
 */
import { isFields } from "korvessa-platform/ejson";
import type { visitEvent } from "korvessa-ui/containers/testing/event-site";
import type { openPage } from "korvessa-ui/testing";
import type { ComponentType } from "korvessa-vendor/react";
import { vi } from "vitest";

type Step = (view: ComponentType<object>) => ComponentType<object>;

const isRecord = (value: unknown): value is Readonly<{ _id?: unknown }> =>
  typeof value === "object" && value !== null && (isFields(value) || "_id" in value);

/** Draws containers, and tells with what their views were drawn last: records by the names that the event gives them. */
export function showsOf(
  { nameOf }: Pick<Awaited<ReturnType<typeof visitEvent>>, "nameOf">,
  { draw }: Pick<ReturnType<typeof openPage>, "draw">,
) {
  function name(value: unknown): unknown {
    if (Array.isArray(value)) return value.map(name);
    if (!isRecord(value)) return value;
    // A record the event does not know is copied field by field: `{ meeting: <the talk>, limit: 5
    // }` becomes `{ meeting: "talk", limit: 5 }`.
    return (
      nameOf(value._id) ?? Object.fromEntries(Object.entries(value).map(([key, held]) => [key, name(held)]))
    );
  }

  return (composer: Step, given: object): (() => unknown) => {
    const seen = vi.fn();
    const Container = composer((props: object) => {
      seen(name(props));
      return null;
    });
    draw(<Container {...given} />);
    // Read at call time, so it follows later redraws; undefined before the first one.
    return () => seen.mock.lastCall?.[0];
  };
}

/*
 * Runs one mapper through source changes, an unmounted container and the final stop, then checks
 * the deliveries. `set` flushes after each change, so a rerun is over before the next step.
 */
import { flush } from "korvessa-platform/reactivity/computation";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";
import { tracker } from "korvessa-utilities/ui/komposer-loaders/tracker";
import { expect, test, vi } from "vitest";

test("delivers anew when a source changes, until the container is gone", () => {
  const source = new ReactiveVariable(1);
  const cleanUp = vi.fn();
  const load = tracker<{ factor: number }, number>((props, onData) => {
    onData(null, source.get() * props.factor);
    return cleanUp;
  });
  const onData = vi.fn();
  const container = { _unmounted: false };
  const set = (value: number): void => {
    source.set(value);
    flush();
  };

  const stop = load({ factor: 10 }, onData, {}, container);
  set(2);
  container._unmounted = true;
  set(3);
  stop();
  // With the flag false again, it can't be what holds back a delivery of 40.
  container._unmounted = false;
  set(4);
  expect(onData.mock.calls).toEqual([
    [null, 10],
    [null, 20],
  ]);
  // The mapper ran twice and answered `cleanUp` both times; a rerun doesn't call it, only `stop`
  // does.
  expect(cleanUp).toHaveBeenCalledOnce();
});

import { useDeviceData } from "korvessa-ui/hooks/use-device-data";
import type { DeviceData } from "korvessa-ui/hooks/use-device-data";
import { adds } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";

type Needed = Readonly<{ useOnlyDevice?: boolean }>;

/** Adds the kind of device. A view that is given `useOnlyDevice` is told of the real screen alone. */
export function withDeviceData(options?: Readonly<{ name?: string }>): Composer<DeviceData, Needed>;
export function withDeviceData({ name }: Readonly<{ name?: string }> = {}): Composer<object, Needed> {
  return adds("withDeviceData", ({ useOnlyDevice }: Needed) => useDeviceData({ name, useOnlyDevice }));
}

export default withDeviceData;

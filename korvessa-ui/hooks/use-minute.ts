import { now } from "korvessa-platform/reactivity/now";
import { useTracker } from "korvessa-ui/hooks/use-tracker";

const readMinute = (): number => now().getTime();
const NONE: readonly unknown[] = [];

/** The minute that has begun. The component is drawn again with each, so what it says of the time stays true. */
export const useMinute = (): number => useTracker(readMinute, NONE);

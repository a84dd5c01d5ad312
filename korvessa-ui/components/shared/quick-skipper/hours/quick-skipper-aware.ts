/*
 * Turns an agenda's sorting, filter count and calendar into the state of its jump bar, by handing
 * the answer of isQuickSkippable to useJumper.
 */
import { isQuickSkippable } from "korvessa-ui/components/shared/quick-skipper/hours/helpers";
import { useJumper } from "korvessa-ui/components/shared/quick-skipper/use-jumper";
import { adds } from "korvessa-ui/util/compose/composer";

/**
 * Neither limit is read from the agenda's props: minCount is settled when composing, and the day
 * limit stays at the helper's default.
 */
type Needed = Omit<Parameters<typeof isQuickSkippable>[0], "minCount" | "maxDayCount">;

/** Tells an agenda whether hours lead through it. */
const quickSkipperAware = ({ minCount = 30 }: Readonly<{ minCount?: number }> = {}) =>
  adds("hoursQuickSkipperAware", ({ sortBy, filterCount, calendar }: Needed) =>
    useJumper(isQuickSkippable({ sortBy, filterCount, calendar, minCount })),
  );

export default quickSkipperAware;

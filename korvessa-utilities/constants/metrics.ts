import { table, type ValueOf } from "./table";

/** The groups of figures that are refreshed together, each with the community's field for its last refresh. */
export const METRICS_KINDS = table({
  ALL: { value: "ALL", lastMetricsUpdateField: "lastMetricsUpdate" },
  EVENT: { value: "EVENT", lastMetricsUpdateField: "lastEventMetricsUpdate" },
  EXHIBITORS: { value: "EXHIBITORS", lastMetricsUpdateField: "lastExhibitorsMetricsUpdate" },
  SESSIONS: { value: "SESSIONS", lastMetricsUpdateField: "lastSessionsMetricsUpdate" },
});
type MetricsKind = ValueOf<typeof METRICS_KINDS>;

type Time = Date | string | number | null | undefined;

type MetricsCommunity = Readonly<
  {
    startsAt?: Time;
    endsAt?: Time;
    lastMetricsRequest?: Time;
    lastMetricsError?: Time;
    isUpdatingMetrics?: boolean | null;
  } & { [Field in MetricsKind["lastMetricsUpdateField"]]?: Time }
>;

const MINUTE = 60_000;
const UPDATE_GIVEN_UP_AFTER = 10 * MINUTE;
const REFRESH_DURING_EVENT = 5 * MINUTE;
const REFRESH_OTHERWISE = 60 * MINUTE;

const ISO_TIME = /^\d{4}-\d{2}-\d{2}T[\d:.]+Z/;

/** The last error is a text that begins with its time. Without one, a number in it must not be read as a year. */
function milliseconds(time: Time): number {
  const known = typeof time === "string" ? ISO_TIME.exec(time)?.[0] : time;
  return known == null ? Number.NaN : new Date(known).getTime();
}

function defaultInterval({ startsAt, endsAt }: MetricsCommunity): number {
  const now = Date.now();
  return milliseconds(startsAt) <= now && now <= milliseconds(endsAt)
    ? REFRESH_DURING_EVENT
    : REFRESH_OTHERWISE;
}

/** Whether a time lies longer ago than the interval. What is no time at all is stale. */
function isStale(time: Time, community: MetricsCommunity, interval = defaultInterval(community)): boolean {
  const since = milliseconds(time);
  return Number.isNaN(since) || Date.now() - since > interval;
}

/**
 * Whether a community's figures are due for a refresh. A refresh that runs is left alone until it must have
 * died; otherwise both the last success and the last failure must lie far enough back.
 */
export function shouldUpdateMetrics({
  kind = METRICS_KINDS.ALL,
  community,
  lastMetricsRequest = community.lastMetricsRequest,
  lastMetricsUpdate = community[kind.lastMetricsUpdateField],
  isUpdatingMetrics = community.isUpdatingMetrics,
  lastMetricsError = community.lastMetricsError,
}: {
  kind?: MetricsKind;
  community: MetricsCommunity;
  lastMetricsRequest?: Time;
  lastMetricsUpdate?: Time;
  isUpdatingMetrics?: boolean | null;
  lastMetricsError?: Time;
}): boolean {
  if (isUpdatingMetrics) return isStale(lastMetricsRequest, community, UPDATE_GIVEN_UP_AFTER);
  return isStale(lastMetricsUpdate, community) && isStale(lastMetricsError, community);
}

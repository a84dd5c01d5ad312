/*
 * Lets the reader choose a period and shows what happened at a booth in it: visits as charts, a
 * table of single figures and a table of document views, all downloadable as CSV. The two chosen
 * days become a memoised filter, an effect hands that filter to useStatistics, and the answer is
 * read by type for the tables, the charts and the export. Days are kept as text in the community's
 * time zone and turned into moments only for the filter and the charts. Screen and CSV read the
 * answer through the same helpers, figureOf, rowsOf, columnsOf and cellOf.
 */
import { DashboardDownloadCsv } from "korvessa-ui/components/shared/dashboard-download-csv";
import type { Statistic } from "korvessa-ui/components/shared/dashboard/statistic";
import { StatsDashboardChartStat } from "korvessa-ui/components/shared/dashboard/stats-dashboard-chart-stat";
import { Loading } from "korvessa-ui/components/shared/loading";
import {
  cellOf,
  columnsOf,
  rowsOf,
  StatisticsDetailedTable,
} from "korvessa-ui/components/widgets/organization-settings/metrics/statistics-detailed-table";
import {
  figureOf,
  StatisticsSummaryTable,
} from "korvessa-ui/components/widgets/organization-settings/metrics/statistics-summary-table";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { chartDrawer } from "korvessa-ui/containers/shared/dashboard/statistic-charts";
import type { Community } from "korvessa-ui/contexts/community";
import { useStatistics } from "korvessa-ui/hooks/use-statistics";
import { CSV_MARK, csvLineFor } from "korvessa-utilities/common/csv";
import moment from "korvessa-utilities/common/dates";
import { saveFile } from "korvessa-utilities/common/download";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import type { StatisticsType } from "korvessa-utilities/constants/statistics";
import { useEffect, useMemo, useState } from "korvessa-vendor/react";

/**
 * The order here is the order of the rows, both in the summary table and in the CSV.
 */
const SUMMARY: readonly StatisticsType[] = [
  "LEADS_REQUEST_INFO_TOTAL",
  "EXHIBITOR_CLICKS",
  "DOCUMENT_TOTAL_VIEWS",
  "DOCUMENT_UNIQUE_VIEWS",
  "EXHIBITOR_PRIVATE_MEETINGS",
  "EXHIBITOR_PRIVATE_MESSAGES",
  "EXHIBITOR_CHAT_MESSAGES",
];
const DETAILS = "DOCUMENT_VIEWS_DETAILS" satisfies StatisticsType;
const VISITS = [
  { type: "BOOTH_TOTAL_VISITS_BY_DAY", context: "BOOTH_VISITS", subContext: "TOTAL" },
  { type: "BOOTH_UNIQUE_VISITS_BY_DAY", context: "BOOTH_VISITS", subContext: "UNIQUE" },
] as const satisfies readonly Statistic[];
/**
 * Built once at module level, so the hook receives the same array in every render.
 */
const TYPES: readonly StatisticsType[] = [...SUMMARY, DETAILS, ...VISITS.map(({ type }) => type)];

/**
 * This is also the format of a date input's value, and it sorts as text in the order of time:
 * "2024-09-30" <= "2024-10-01" holds.
 */
const DAY = "YYYY-MM-DD";

type Props = Readonly<{ organizationId: string; name: string; community: Community; styleName: StyleName }>;

/** The answer describes its figures too. */
const describe = (result: object, type: StatisticsType) => ({
  type,
  title: textOf(memberOf(result, type), "title") ?? "",
  helpText: textOf(memberOf(result, type), "helpText"),
  config: Object(memberOf(memberOf(result, type), "config")),
});

/** The days of a period with their figures. */
function pointsOf(result: object, type: StatisticsType) {
  const value = memberOf(memberOf(result, type), "value");
  // A type missing from the answer, or one whose value is no list, gives no points, and drawVisits
  // then shows the help text.
  const points: readonly unknown[] = Array.isArray(value) ? value : [];
  return points.map((point) => ({ date: textOf(point, "date"), value: Number(memberOf(point, "value")) }));
}

const NONE = <p className="app-help-text">Nobody has visited your booth in this period.</p>;

/** A period without visits has no days: a chart of them would be an empty frame. */
const drawVisits: ReturnType<typeof chartDrawer> = (type) => (points) =>
  points && points.length > 0 ? chartDrawer()(type)(points) : NONE;

/**
 * The day is read in the given zone, not the browser's: "2024-01-05" in Europe/Berlin starts at
 * 23:00 UTC on 4 January.
 */
const startOf = (day: string, timeZone: string) => moment.tz(day, DAY, timeZone).startOf("day");
/**
 * The last millisecond of the day, so the last day of a period counts in full.
 */
const endOf = (day: string, timeZone: string) => moment.tz(day, DAY, timeZone).endOf("day");

const download = (name: string, text: string): void =>
  saveFile(new Blob([CSV_MARK + text], { type: "text/csv;charset=utf-8" }), name);

/** What has happened at a booth in a period. */
export function OrganizationMetrics({ organizationId, name, community, styleName }: Props) {
  const { timeZone = "UTC" } = community;
  // moment(undefined) is the present, so dayOf(undefined) is today in the community's zone. A
  // community without a creation date therefore starts with today as its first day too.
  const dayOf = (date: Date | undefined) => moment(date).tz(timeZone).format(DAY);
  // The initial value is worked out on mount only; a community passed in later does not reset the
  // chosen days.
  const [from, setFrom] = useState(() => dayOf(community.createdAt));
  const [to, setTo] = useState(() => dayOf(undefined));
  const { result, filter, loading, fetch } = useStatistics({ types: TYPES });
  // A cleared date input gives "". The inputs' min and max do not stop a typed date out of order,
  // so the order is checked here as well.
  const isPeriod = from !== "" && to !== "" && from <= to;
  // The identity of this object matters: the effect below depends on it, and the download button
  // compares it with filter by reference. A fresh object in each render would run the effect after
  // each render.
  const wanted = useMemo(() => {
    if (!isPeriod) return undefined;
    const [startDate, endDate] = [startOf(from, timeZone).toDate(), endOf(to, timeZone).toDate()];
    return { organizationId, startDate, endDate };
  }, [isPeriod, from, to, timeZone, organizationId]);
  useEffect(() => {
    // While the period is incomplete or reversed nothing is asked for, and the alert takes the
    // place of the tables.
    if (wanted) fetch(wanted);
  }, [wanted, fetch]);

  // Object turns undefined or null into an empty object, so the helpers below can read it before
  // there is an answer.
  const answer: object = Object(result);
  const isThere = Object.keys(answer).length > 0;
  const hasFailed = result === undefined && !loading;
  const summary = SUMMARY.map((type) => describe(answer, type));
  const details = describe(answer, DETAILS);
  // Gives the charts the answer's own shape, each type with its value, but with the points reduced
  // to a date and a number.
  const visits = Object.fromEntries(VISITS.map(({ type }) => [type, { value: pointsOf(answer, type) }]));
  // Writes the name and period, one line for each summary figure, an empty line, then the column
  // labels and the detail rows. Figures go in raw, without the number formatting of the screen.
  const exportAll = (): void => {
    const columns = columnsOf(details);
    const lines = [
      [name, from, to],
      ...summary.map(({ type, title }) => [title, figureOf(answer, type)]),
      [],
      columns.map(({ label }) => label),
      ...rowsOf(answer, details).map((row) => columns.map(({ key }) => cellOf(row, key))),
    ];
    // For a booth named Demo and January 2024 the file is called "Demo 2024-01-01 2024-01-31.csv".
    download(`${name} ${from} ${to}.csv`, lines.map(csvLineFor(navigator.language)).join(""));
  };
  // The order of the cases counts: an invalid period hides even figures that are there, and the
  // failure notice appears only when there are none to show.
  return (
    <section className="booth-metrics" aria-busy={loading}>
      <div className="booth-metrics_bar">
        <label className="field">
          <span className="label">From</span>
          <input
            type="date"
            className="input"
            value={from}
            max={to}
            onChange={({ target }) => setFrom(target.value)}
          />
        </label>
        <label className="field">
          <span className="label">To</span>
          <input
            type="date"
            className="input"
            value={to}
            min={from}
            onChange={({ target }) => setTo(target.value)}
          />
        </label>
        {isThere && (
          <DashboardDownloadCsv
            tag="button"
            {...styleName("button", "m-outline")}
            // The file names the period: the figures of the one before do not belong into it.
            disabled={filter !== wanted}
            onClick={exportAll}
          />
        )}
      </div>
      {!isPeriod ? (
        <p role="alert">Please choose a first and a last day.</p>
      ) : isThere ? (
        <div className="booth-metrics_tables">
          <StatsDashboardChartStat
            statistics={VISITS}
            result={visits}
            drawer={drawVisits}
            startDate={startOf(from, timeZone)}
            endDate={endOf(to, timeZone)}
            organizationId={organizationId}
          />
          <StatisticsSummaryTable title="Summary" statistics={summary} result={answer} />
          <div>
            <h4>{details.title}</h4>
            <div className="data-table-wrapper">
              <StatisticsDetailedTable statistic={details} result={answer} />
            </div>
            {rowsOf(answer, details).length === 0 && (
              <p className="app-help-text">Nobody has opened a document in this period.</p>
            )}
          </div>
        </div>
      ) : hasFailed ? (
        <p role="alert">The figures could not be fetched. Please try again later.</p>
      ) : (
        <Loading />
      )}
    </section>
  );
}

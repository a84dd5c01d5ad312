import type { STATISTICS_CONTEXT, STATISTICS_SUB_CONTEXTS } from "korvessa-utilities/constants/statistics";

/** A figure that a dashboard can show, and with which others it belongs together. */
export type Statistic = Readonly<{
  type: string;
  title?: string | undefined;
  context?: keyof typeof STATISTICS_CONTEXT | undefined;
  subContext?: keyof typeof STATISTICS_SUB_CONTEXTS | undefined;
}>;

/*
 * Registers a chosen set of charts, components and the canvas renderer with the ECharts core, and
 * passes on what pages need to start a chart.
 */
import { BarChart, LineChart, PieChart } from "echarts/charts";
import {
  DataZoomComponent,
  DatasetComponent,
  GridComponent,
  LegendComponent,
  TitleComponent,
  TooltipComponent,
} from "echarts/components";
import { use as register } from "echarts/core";
import { CanvasRenderer } from "echarts/renderers";

// An option can only use what is registered here; another chart type or component has to be added
// first.
register([
  BarChart,
  LineChart,
  PieChart,
  DataZoomComponent,
  DatasetComponent,
  GridComponent,
  LegendComponent,
  TitleComponent,
  TooltipComponent,
  CanvasRenderer,
]);

export { getInstanceByDom, init } from "echarts/core";
export type { ECharts } from "echarts/core";
export type { EChartsOption } from "echarts";

/*
 * Draws a small bar chart for as long as its element is mounted.
 */
import { init } from "korvessa-vendor/echarts";
import { useCallback } from "korvessa-vendor/react";

export default function Chart() {
  // The callback stays the same between renders; otherwise React would dispose of the chart and
  // create it again each time.
  const attach = useCallback((element: HTMLDivElement) => {
    const chart = init(element, undefined, { width: 300, height: 200 });
    chart.setOption({ xAxis: { data: ["a", "b"] }, yAxis: {}, series: [{ type: "bar", data: [1, 2] }] });
    return () => chart.dispose();
  }, []);
  return <div ref={attach} />;
}

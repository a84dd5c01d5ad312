import { FURTHER_COLOURS } from "korvessa-ui/components/shared/charts/constants";
import { describe, toOptions } from "korvessa-ui/components/shared/charts/options";
import type { Look } from "korvessa-ui/components/shared/charts/options";
import { toDataSource } from "korvessa-ui/components/shared/charts/source";
import type { Given } from "korvessa-ui/components/shared/charts/source";
// Loaded by its name alone, the library knows its kinds of charts.
import "korvessa-vendor/echarts";
import { init } from "korvessa-vendor/echarts";
import { rgba } from "korvessa-vendor/polished";
import { useEffect, useEffectEvent, useRef } from "korvessa-vendor/react";

type Props = Given &
  Readonly<{
    type: string;
    /** The id of the element. */
    renderAt?: string | undefined;
    width?: number | string | undefined;
    height?: number | string | undefined;
    /** Every other property is a setting of the chart. */
    [name: string]: unknown;
  }>;

const USUAL_HEIGHT = 300;

/** Lengths of settings are numbers in texts. */
const toLength = (length: number | string | undefined, usual: number | string): number | string =>
  length === undefined || length === "" ? usual : Number(length) || length;

function lookAround(element: Element): Look {
  const style = getComputedStyle(element);
  const { color, fontFamily } = style;
  const accent = style.getPropertyValue("--accent").trim();
  return {
    text: color,
    line: rgba(color, 0.15),
    font: fontFamily,
    colours: [...(accent ? [accent] : []), ...FURTHER_COLOURS],
  };
}

/** Draws every chart of the system. It brings the chart library, so whoever needs it loads it lazily. */
export default function Chart({
  type,
  dataSource,
  data,
  dataset,
  categories,
  showPercentValues,
  showLegend,
  renderAt,
  width,
  height,
  ...settings
}: Props) {
  const element = useRef<HTMLDivElement>(null);
  const given = { dataSource, data, dataset, categories, showPercentValues, showLegend };
  const source = toDataSource(given, settings);
  const chartRef = useRef<ReturnType<typeof init>>(undefined);
  useEffect(() => {
    const { current: at } = element;
    if (!at) return undefined;
    const drawn = (chartRef.current = init(at));
    const observer = new ResizeObserver(() => drawn.resize());
    observer.observe(at);
    return () => {
      observer.disconnect();
      drawn.dispose();
    };
  }, [type]);
  const draw = useEffectEvent((at: HTMLDivElement): void =>
    chartRef.current?.setOption(toOptions(type, source, lookAround(at))),
  );
  // The source is made anew each time; the chart only changes with its content, and moves from the old to the new.
  const content = JSON.stringify([type, source]);
  useEffect(() => {
    if (element.current) draw(element.current);
  }, [content]);
  return (
    <div
      ref={element}
      id={renderAt}
      role="img"
      aria-label={describe(source)}
      style={{ width: toLength(width, "100%"), height: toLength(height, USUAL_HEIGHT) }}
    />
  );
}

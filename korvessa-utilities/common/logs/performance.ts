import { setting, settings } from "korvessa-platform/settings";
import { debugTo } from "./helpers";

const isTimed =
  setting("logging.disableAll", settings.public) !== true &&
  setting("logging.performance", settings.public) === true;

export const logPerformance = debugTo("performance", "[performance]");

const timer =
  (operation: "time" | "timeEnd") =>
  (label: string, ...values: unknown[]): void => {
    if (isTimed) Reflect.apply(console[operation], console, [`[performance] ${label}`, ...values]);
  };

/** Start and end of a timer on the console, when the public setting `logging.performance` is on. */
export const logPerformanceStart = timer("time");
export const logPerformanceEnd = timer("timeEnd");

import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import { logMethods } from "korvessa-utilities/common/logs/methods";
import { loggable } from "./loggable";

/** Logs each call with its arguments, except passwords and the like. */
const loggingEnabled: MethodMixin = ({ run, ...options }) => {
  logMethods("Logging enabled for", options.name);
  return {
    ...options,
    run(...given) {
      logMethods(`[${options.name}]`, ...given.map(loggable));
      return run?.apply(this, given);
    },
  };
};

export default loggingEnabled;

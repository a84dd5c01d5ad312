import { getNow } from "korvessa-utilities/common/logs/helpers";
import { logPerformance } from "korvessa-utilities/common/logs/performance";

/** The same function; the performance channel tells how long each call took, under the name. */
export const timed = <This, Given extends unknown[], Result>(
  name: string,
  call: (this: This, ...given: Given) => Result,
): ((this: This, ...given: Given) => Result) =>
  function (...given) {
    const start = getNow();
    const tell = () => logPerformance(`${name} took ${Math.round(getNow() - start)} ms`);
    let isPending = false;
    try {
      const result = call.apply(this, given);
      if (result instanceof Promise) {
        isPending = true;
        void result.then(tell, tell);
      }
      return result;
    } finally {
      if (!isPending) tell();
    }
  };

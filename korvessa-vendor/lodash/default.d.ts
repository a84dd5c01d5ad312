/**
 * Gives the default export's own module path the typings of `lodash`.
 */
declare module "lodash-es/lodash.default.js" {
  import type { LoDashStatic } from "lodash";

  const lodash: LoDashStatic;
  export default lodash;
}

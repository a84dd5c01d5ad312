import { build } from "./build.mjs";
import { findChromium } from "./chromium.mjs";

/** Before the browser tests: the app is built, and `CHROMIUM` names the browser for all of them. */
export default async function setup() {
  [process.env.CHROMIUM] = await Promise.all([findChromium(), build()]);
}

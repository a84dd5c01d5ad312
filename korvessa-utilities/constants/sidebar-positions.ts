/*
 * Names the two sides on which a sidebar can stand.
 */
import { table } from "./table";

const SIDEBAR_POSITIONS = table({ LEFT: "left", RIGHT: "right" });
export default SIDEBAR_POSITIONS;

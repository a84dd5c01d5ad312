/*
 * Selects supervisors by a fixed condition that reads no terms.
 */
import type { ParamBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

const findBySupervisor: ParamBuilder = () => ({ isSupervisor: true });

export default findBySupervisor;

export const FIELD_SEPARATOR = ",";
export const LINE_SEPARATOR = "\n";
/** Between the values that stand in one cell. */
export const INNER_FIELD_SEPARATOR = ",";

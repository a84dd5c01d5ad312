export * from "react-intl";
export { selectUnit } from "./select-unit";
export type { RelativeTimeUnit } from "./select-unit";

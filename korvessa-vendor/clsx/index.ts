export { clsx, default } from "clsx";
export type { ClassValue } from "clsx";

export * from "slate-history";

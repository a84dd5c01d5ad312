export * from "slate-hyperscript";

export * from "slate-react";

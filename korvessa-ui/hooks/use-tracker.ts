export { useTracker, useTracker as default } from "korvessa-platform/reactivity/use-tracker";

export { default as TabsWidget, TabsContext } from "./tabs";

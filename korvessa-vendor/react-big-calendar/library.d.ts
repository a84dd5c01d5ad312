/**
 * Lends the package's typings to the module paths that `index.ts` imports with their file endings,
 * which would otherwise have no declarations here.
 */
declare module "react-big-calendar/lib/index.js" {
  export * from "react-big-calendar";
}

declare module "react-big-calendar/lib/TimeGrid.js" {
  export { TimeGrid as default } from "react-big-calendar";
}

declare module "react-big-calendar/lib/addons/dragAndDrop/index.js" {
  export { default } from "react-big-calendar/lib/addons/dragAndDrop";
}

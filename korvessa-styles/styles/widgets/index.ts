/** The style module of each widget type, named by the type of its style settings. */
export { default as HeroWidget } from "./hero";

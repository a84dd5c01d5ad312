/** What stands around other widgets. Every page begins with some of these, so they are not worth a wait. */
export { default as ContentOnlyLayoutWidget } from "./content-only-layout";
export { default as GroupAgendaWidget } from "./group-agenda";
export { default as GroupColumnsWidget } from "./group-columns";
export { default as GroupContentWidget } from "./group-content";
export { default as GroupFooterWidget } from "./group-footer";
export { default as GroupHeaderWidget } from "./group-header";
export { default as GroupStickyFooterWidget } from "./group-sticky-footer";
export { default as GroupWidget } from "./group";
export { default as LayoutsWidget } from "./layouts";
export { default as ListLayoutWidget } from "./list-layout";
export { default as PageLayoutDoubleFooterWidget } from "./page-layout-double-footer";
export { default as PageLayoutStickyFooterWidget } from "./page-layout-sticky-footer";
export { default as PageLayoutWidget } from "./page-layout";

/** What keeps the trees of widgets in order around each write. */
export { updateContentCount } from "korvessa-collections/collections/widget-configs/content-count";
export { createDefaultNavLinksDesktopHeader } from "korvessa-collections/collections/widget-configs/desktop-header";
export { updateMessageWidgetsWithForum } from "korvessa-collections/collections/widget-configs/message-widgets";
export { BEFORE_INSERT_MAPPERS } from "korvessa-collections/collections/widget-configs/new-widget";
export { updateRelatedImage } from "korvessa-collections/collections/widget-configs/related-image";
export {
  addToRootDependencies,
  removeFromRootDependencies,
  updateFromRootDependencies,
} from "korvessa-collections/collections/widget-configs/root-dependencies";

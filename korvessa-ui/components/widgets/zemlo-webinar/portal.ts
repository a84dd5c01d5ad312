import { createHtmlPortalNode } from "korvessa-vendor/react-reverse-portal";

/** Holds the running player, wherever the page shows it. */
export const portalNode = createHtmlPortalNode();

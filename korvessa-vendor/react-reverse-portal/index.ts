export { InPortal, OutPortal, createHtmlPortalNode, createSvgPortalNode } from "react-reverse-portal";
export type { HtmlPortalNode, SvgPortalNode } from "react-reverse-portal";

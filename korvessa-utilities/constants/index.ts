/** On a block whose links are tracked: a click on one inside it is reported to analytics. */
export const LINK_TRACKING_CLASSNAME = "link-tracking";

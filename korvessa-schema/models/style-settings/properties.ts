/** Groups of style properties for widgets that have no predefined set. */

export const SIZES = ["widgetWidth", "contentWidth", "contentMaxWidth"] as const;

export const BACKGROUND = [
  "backgroundImage",
  "backgroundSize",
  "backgroundColor",
  "backgroundRepeat",
] as const;

export const PADDINGS = ["paddingTop", "paddingRight", "paddingBottom", "paddingLeft"] as const;

export const MARGINS = ["marginTop", "marginRight", "marginBottom", "marginLeft"] as const;

/** Where a widget stands, and on what. */
export const BOX = [...SIZES, ...BACKGROUND, ...PADDINGS, ...MARGINS] as const;

export const LINK = [
  "linkFontColor",
  "linkFontFamily",
  "linkFontSize",
  "linkFontWeight",
  "linkLineHeight",
] as const;

export const HEADING = [
  "headingFontFamily",
  "headingFontColor",
  "headingFontSize",
  "headingLineHeight",
  "headingFontWeight",
] as const;

/** The frame of a page, and what it hands on to all that stands in it. */
export const PAGE_FRAME = [
  ...SIZES,
  ...BACKGROUND,
  ...PADDINGS,
  "alignment",
  "fontSize",
  "fontFamily",
  "fontColor",
] as const;

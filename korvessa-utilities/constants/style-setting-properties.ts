/*
 * Builds, for each kind of widget and for the whole community, the list of style properties that
 * may be stored. Small groups of names are spread into larger ones, those into sets that several
 * widgets share, and all of them into the exported table. A name added to a group therefore
 * reaches every set that spreads it, directly or through another group. Sets that need only part
 * of a group spell out the single names instead. The `as const` on the groups keeps each name a
 * literal type through the spreads.
 */
import { table } from "./table";

// The properties come in groups that the style sheets read together.
const SIZE = ["widgetWidth", "contentWidth", "contentMaxWidth"] as const;
/**
 * Reaches every set of the table, since each one contains `BOX`.
 */
const SPACING = [
  "paddingTop",
  "paddingRight",
  "paddingBottom",
  "paddingLeft",
  "marginTop",
  "marginRight",
  "marginBottom",
  "marginLeft",
] as const;
/**
 * The two are not always wanted together: `HERO` and `CONTACT` name only `minHeight`, and `GLOBAL`
 * only `maxHeight`, so a community's style cannot store a minimum height.
 */
const HEIGHT = ["minHeight", "maxHeight"] as const;
/**
 * Sets that allow a plain colour but no image name `backgroundColor` alone, as `GAME` and
 * `BANNER_AD` do. `secondaryBackgroundColor` is not part of the group and has to be listed where
 * it is wanted.
 */
const BACKGROUND = ["backgroundColor", "backgroundImage", "backgroundSize", "backgroundRepeat"] as const;
/**
 * Some sets take only a part: `PROMPT` leaves out the radius, while `SCANNER` has nothing but the
 * radius.
 */
const BORDER = ["borderColor", "borderStyle", "borderWidth", "borderRadius"] as const;
/**
 * `BASIC` spells out four of these because it leaves out `fontWeight`; spreading the group there
 * would let that be stored too.
 */
const TEXT = ["fontFamily", "fontSize", "fontColor", "fontWeight", "lineHeight"] as const;
/**
 * Kept apart from the subheadings because `FULL_MAP` and `SURVEY_RESULTS` take headings only.
 */
const HEADING = [
  "headingFontFamily",
  "headingFontSize",
  "headingFontColor",
  "headingFontWeight",
  "headingLineHeight",
] as const;
/**
 * Enters the sets only by way of `HEADINGS`, together with the heading properties.
 */
const SUBHEADING = [
  "subheadingFontFamily",
  "subheadingFontSize",
  "subheadingFontColor",
  "subheadingFontWeight",
  "subheadingLineHeight",
] as const;
/**
 * Several sets allow just the colour of links and name `linkFontColor` by itself, so a property
 * added here does not reach them.
 */
const LINK = ["linkFontFamily", "linkFontSize", "linkFontColor", "linkFontWeight", "linkLineHeight"] as const;
/**
 * All of a button but its padding. `GROUP` spreads this part alone, so a group stores no button
 * padding; a property put here is one that groups may store as well.
 */
const BUTTON_LOOK = [
  "buttonColor",
  "buttonBackgroundColor",
  "buttonBackgroundImage",
  "buttonBorderColor",
  "buttonBorderStyle",
  "buttonBorderWidth",
  "buttonBorderRadius",
  "buttonHeight",
  "buttonWidth",
  "buttonFontFamily",
  "buttonFontSize",
  "buttonFontWeight",
  "buttonLineHeight",
] as const;
/**
 * A padding added to `BUTTON_LOOK` instead would also become storable for `GROUP`.
 */
const BUTTON_PADDING = [
  "buttonPaddingTop",
  "buttonPaddingRight",
  "buttonPaddingBottom",
  "buttonPaddingLeft",
] as const;
/**
 * 13 properties of the look and 4 paddings make 17.
 */
const BUTTON = [...BUTTON_LOOK, ...BUTTON_PADDING] as const;
/**
 * Unlike the button's, these paddings are not split off: `GLOBAL`, `DESKTOP_HEADER` and
 * `DESKTOP_NAV` take the group whole.
 */
const DROPDOWN = [
  "dropdownBackgroundColor",
  "dropdownBorderColor",
  "dropdownBorderStyle",
  "dropdownBorderWidth",
  "dropdownBorderRadius",
  "dropdownColor",
  "dropdownHeight",
  "dropdownWidth",
  "dropdownPaddingTop",
  "dropdownPaddingRight",
  "dropdownPaddingBottom",
  "dropdownPaddingLeft",
  "dropdownFontFamily",
  "dropdownFontSize",
  "dropdownFontWeight",
  "dropdownLineHeight",
] as const;
/**
 * Not in `GLOBAL`, so image sizes can be stored for single kinds of widget but not for the whole
 * community.
 */
const IMAGE = ["imageWidth", "imageHeight"] as const;
/**
 * The size of a logo inside `GLOBAL` and `DESKTOP_HEADER`. The table's `LOGO` entry is a different
 * thing, the set of a widget, and does not contain these two.
 */
const LOGO = ["logoWidth", "logoHeight"] as const;
/**
 * Sets that mark something active by its background alone name `activeBackgroundColor` without the
 * font colour, as `SURVEY` and `SCANNER` do.
 */
const ACTIVE = ["activeBackgroundColor", "activeFontColor"] as const;

/**
 * 3 sizes and 8 spacings, 11 in all: the part that no set goes without.
 */
const BOX = [...SIZE, ...SPACING] as const;
/**
 * Both levels together, 10 properties, for the sets that style subheadings too.
 */
const HEADINGS = [...HEADING, ...SUBHEADING] as const;

/** An embed of somebody else's content: only the box around it can be styled. */
const EMBED = [...BOX, ...BACKGROUND] as const;
/** Lists of cards with a bar to search and filter them. */
const CARDS = [
  ...BOX,
  ...BACKGROUND,
  ...BORDER,
  ...TEXT,
  ...HEADINGS,
  ...LINK,
  ...BUTTON,
  "portraitShape",
] as const;
/** Items with a graphic, a heading, a text and a call to action. */
const ITEMS = [
  ...BOX,
  ...BACKGROUND,
  ...BORDER,
  ...TEXT,
  ...HEADINGS,
  ...LINK,
  ...BUTTON,
  "alignment",
] as const;
/**
 * Shared by `GAME_ACTIVITIES`, `GAME_LEADERBOARD` and `SCORE_ACTIVITIES`, so a change here alters
 * all three. It has no button properties, and of backgrounds and links it takes the colour only.
 */
const GAME = [
  ...BOX,
  ...HEIGHT,
  ...BORDER,
  ...TEXT,
  ...HEADINGS,
  ...ACTIVE,
  "backgroundColor",
  "alignment",
  "linkFontColor",
] as const;
/** A box with a form in it. */
const FORM = [
  ...BOX,
  ...BACKGROUND,
  ...BORDER,
  ...TEXT,
  ...HEADINGS,
  ...LINK,
  ...BUTTON,
  "alignment",
] as const;

/**
 * Which style properties a kind of widget, or the whole community, may store. Everything else is dropped from
 * a style setting when it is written, so each set names what the style sheet of its widgets reads.
 */
export const STYLE_PROPERTIES_PREDEFINED = table({
  /** The root of what widgets take over, and so all but what only one kind of widget has. */
  GLOBAL: [
    ...BOX,
    ...BACKGROUND,
    ...BORDER,
    ...TEXT,
    ...HEADINGS,
    ...LINK,
    ...BUTTON,
    ...DROPDOWN,
    ...LOGO,
    ...ACTIVE,
    "alignment",
    "maxHeight",
    "menuFontWeight",
    "menuLineHeight",
    "portraitShape",
    "secondaryBackgroundColor",
  ],
  BASIC: [...BOX, ...HEIGHT, ...BACKGROUND, "fontFamily", "fontSize", "fontColor", "lineHeight", "alignment"],
  LIST: CARDS,
  ATTRIBUTE: [...BOX, ...BACKGROUND, ...BORDER, ...TEXT, ...HEADINGS, ...LINK, ...BUTTON, "alignment"],
  BANNER_AD: [...BOX, ...HEIGHT, "backgroundColor", "alignment"],
  BUTTON: [...BOX, ...BACKGROUND, ...BUTTON, "alignment"],
  BUTTON_NAV: [...BOX, ...BACKGROUND, ...BUTTON, ...IMAGE, "alignment", "linkFontColor"],
  CAMPAIGNS_GALLERY: [
    ...BOX,
    ...HEIGHT,
    ...BORDER,
    ...TEXT,
    ...HEADINGS,
    ...LINK,
    ...BUTTON,
    "backgroundColor",
    "alignment",
    "portraitShape",
  ],
  CONTACT: [...BOX, ...BORDER, "minHeight", "backgroundColor", "fontColor", "linkFontColor"],
  CTA_BAR: [...BOX, ...HEIGHT, ...BACKGROUND, ...BORDER, ...HEADINGS, ...BUTTON, "alignment", "fontSize"],
  CUSTOM_HTML: [...EMBED, ...BORDER],
  DESKTOP_HEADER: [
    ...BOX,
    ...BACKGROUND,
    ...TEXT,
    ...LINK,
    ...BUTTON,
    ...DROPDOWN,
    ...LOGO,
    ...ACTIVE,
    "portraitShape",
  ],
  DESKTOP_NAV: [...BOX, ...HEIGHT, ...BACKGROUND, ...TEXT, ...DROPDOWN, ...ACTIVE, "alignment"],
  DOCUMENTS_GALLERY: [...ITEMS, ...IMAGE],
  EVENTS: [...BOX, ...HEIGHT, ...BACKGROUND, ...BORDER, ...TEXT, ...HEADINGS, ...BUTTON, "linkFontColor"],
  FACEBOOK_PAGE: EMBED,
  FACEBOOK_POST: EMBED,
  FEATURE: [
    ...BOX,
    ...HEIGHT,
    ...BORDER,
    ...TEXT,
    ...HEADINGS,
    ...LINK,
    ...BUTTON,
    "backgroundColor",
    "alignment",
  ],
  FILE_LIST: [
    ...BOX,
    ...HEIGHT,
    ...TEXT,
    ...HEADINGS,
    ...BUTTON,
    "backgroundColor",
    "alignment",
    "linkFontColor",
  ],
  FULL_MAP: [
    ...BOX,
    ...BACKGROUND,
    ...TEXT,
    ...HEADING,
    ...BUTTON,
    "secondaryBackgroundColor",
    "borderStyle",
    "borderWidth",
    "linkFontColor",
  ],
  GAME_ACTIVITIES: GAME,
  GAME_INSTRUCTIONS: [
    ...BOX,
    ...HEIGHT,
    ...TEXT,
    ...HEADINGS,
    ...LINK,
    ...ACTIVE,
    "backgroundColor",
    "borderRadius",
    "buttonBackgroundColor",
  ],
  GAME_LEADERBOARD: GAME,
  GENERIC_LIST: [...ITEMS, ...IMAGE],
  /** Its own box, and what it hands on to the widgets inside it. */
  GROUP: [
    ...BOX,
    ...HEIGHT,
    ...BACKGROUND,
    ...BORDER,
    ...TEXT,
    ...HEADINGS,
    ...LINK,
    ...BUTTON_LOOK,
    "alignment",
    "menuFontWeight",
    "menuLineHeight",
  ],
  HERO: [...BOX, ...BACKGROUND, ...HEADINGS, ...BUTTON, "minHeight", "alignment"],
  ZEMLO_WEBINAR: [...CARDS, ...HEIGHT, "alignment"],
  ICON: [...BOX, ...HEIGHT, ...BORDER, "backgroundColor", "alignment", "fontSize", "fontColor"],
  INSTAGRAM_POST: [...EMBED, "fontSize"],
  LINKS: [...BOX, ...HEIGHT, ...BACKGROUND, ...LINK, "alignment"],
  LOGO: [...BOX, ...BORDER, "backgroundColor", "alignment"],
  MEETING_DETAILS: [...CARDS, "alignment", "activeBackgroundColor"],
  MEETING_LIST: CARDS,
  MESSAGES_LIST: [...CARDS, ...HEIGHT, "alignment"],
  MY_QR_CODE: [...BOX, ...HEIGHT, ...TEXT, ...HEADINGS, ...LINK, "backgroundColor"],
  NAV: [...BOX, ...BACKGROUND, ...BUTTON, ...IMAGE, "fontSize"],
  NEW_PRV_MEETING: [...FORM, "portraitShape", "activeBackgroundColor"],
  ORGANIZATION_DETAILS: [...CARDS, "alignment", "activeBackgroundColor"],
  ORGANIZATION_HEADER_BANNER: [...BOX, ...HEIGHT, "backgroundColor"],
  ORGANIZATION_LIST: [...CARDS, "alignment"],
  PEOPLE_GALLERY: [...CARDS, "alignment"],
  PERSON_EDIT: [...FORM, "portraitShape", "activeBackgroundColor"],
  PHOTO_GALLERY: [...EMBED, ...BORDER],
  PREVIEW_MAP: [
    ...BOX,
    ...HEIGHT,
    ...BORDER,
    ...HEADINGS,
    "backgroundColor",
    "secondaryBackgroundColor",
    "alignment",
    "fontSize",
  ],
  PROMPT: [...BOX, ...BACKGROUND, ...TEXT, ...BUTTON, "borderColor", "borderStyle", "borderWidth"],
  RECOVER_PASSWORD: FORM,
  SCANNER: [
    ...BOX,
    ...HEIGHT,
    ...BUTTON,
    "backgroundColor",
    "activeBackgroundColor",
    "alignment",
    "borderRadius",
    "fontFamily",
    "fontSize",
    "fontColor",
    "fontWeight",
    "portraitShape",
  ],
  SCORE_ACTIVITIES: GAME,
  SIGN_IN: FORM,
  SURVEY: [...FORM, "portraitShape", "activeBackgroundColor"],
  SURVEY_RESULTS: [...BOX, ...BACKGROUND, ...TEXT, ...HEADING, ...LINK],
  SYSTEM_CHECK: [
    ...BOX,
    ...HEIGHT,
    ...BACKGROUND,
    ...TEXT,
    ...HEADINGS,
    ...BUTTON,
    "activeBackgroundColor",
    "linkFontColor",
  ],
  TEXT: [...BOX, ...HEIGHT, ...BACKGROUND, ...TEXT, ...HEADINGS, ...LINK, "alignment"],
  TWITTER_TIMELINE: EMBED,
  WALL_IO: [...BOX, ...HEIGHT, ...BORDER],
});

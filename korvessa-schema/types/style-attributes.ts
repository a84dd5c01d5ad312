import { type FieldContext, schema } from "korvessa-platform/schema/schema";
import { alignment, borderStyle, color, size } from "korvessa-schema/types/helpers/attribute-types";

/** The text becomes one value in a style sheet and must not end it. */
const staysInside = ({ value }: FieldContext): string | undefined =>
  typeof value === "string" && /[;{}<>]/.test(value) ? "regEx" : undefined;

const options = { optional: true, custom: staysInside } as const;

const length = size({ options });
const colour = color({ options });
const border = borderStyle({ options });
/** Font families and weights, line heights, the laying of backgrounds: as a style sheet has them. */
const text = { type: String, ...options } as const;
const image = { type: String, optional: true } as const;

/**
 * Every property that the style setting of a widget, or of a whole community, may hold. No document has them
 * all: each kind of widget picks its own.
 */
const styleAttributes = schema({
  widgetWidth: length,
  contentWidth: length,
  contentMaxWidth: length,
  minHeight: length,
  maxHeight: length,
  paddingTop: length,
  paddingRight: length,
  paddingBottom: length,
  paddingLeft: length,
  marginTop: length,
  marginRight: length,
  marginBottom: length,
  marginLeft: length,
  alignment: alignment({ options }),

  backgroundColor: colour,
  secondaryBackgroundColor: colour,
  backgroundImage: image,
  backgroundSize: text,
  backgroundRepeat: text,
  activeBackgroundColor: colour,
  activeFontColor: colour,

  borderColor: colour,
  borderStyle: border,
  borderWidth: length,
  borderRadius: length,

  fontFamily: text,
  fontSize: length,
  fontColor: colour,
  fontWeight: text,
  lineHeight: text,

  headingFontFamily: text,
  headingFontSize: length,
  headingFontColor: colour,
  headingFontWeight: text,
  headingLineHeight: text,

  subheadingFontFamily: text,
  subheadingFontSize: length,
  subheadingFontColor: colour,
  subheadingFontWeight: text,
  subheadingLineHeight: text,

  linkFontFamily: text,
  linkFontSize: length,
  linkFontColor: colour,
  linkFontWeight: text,
  linkLineHeight: text,

  menuFontFamily: text,
  menuFontSize: length,
  menuFontColor: colour,
  menuFontWeight: text,
  menuLineHeight: text,
  menuBackgroundColor: colour,

  buttonColor: colour,
  buttonBackgroundColor: colour,
  buttonBorderColor: colour,
  buttonBackgroundImage: image,
  buttonBorderStyle: border,
  buttonBorderWidth: length,
  buttonBorderRadius: length,
  buttonHeight: length,
  buttonWidth: length,
  buttonPaddingTop: length,
  buttonPaddingRight: length,
  buttonPaddingBottom: length,
  buttonPaddingLeft: length,
  buttonFontFamily: text,
  buttonFontSize: length,
  buttonFontWeight: text,
  buttonLineHeight: text,

  dropdownBackgroundColor: colour,
  dropdownBorderColor: colour,
  dropdownColor: colour,
  dropdownBorderStyle: border,
  dropdownBorderWidth: length,
  dropdownBorderRadius: length,
  dropdownHeight: length,
  dropdownWidth: length,
  dropdownPaddingTop: length,
  dropdownPaddingRight: length,
  dropdownPaddingBottom: length,
  dropdownPaddingLeft: length,
  dropdownFontFamily: text,
  dropdownFontSize: length,
  dropdownFontWeight: text,
  dropdownLineHeight: text,

  imageWidth: length,
  imageHeight: length,
  logoWidth: length,
  logoHeight: length,
  /** The corner radius of portraits. */
  portraitShape: text,
  separatorHeight: length,
});

export default styleAttributes;

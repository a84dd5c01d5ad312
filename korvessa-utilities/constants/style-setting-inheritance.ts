/*
 * Says for style properties whether a value that a widget lacks may come from outside, and from
 * where. The rule is looked up by property name in `INHERITANCE_CONFIG`, whose values are taken
 * from `INHERITANCE_RULES`. The code here only names the rule; following it is left to whoever
 * reads the table.
 */
import { table, type ValueOf } from "./table";

/**
 * The config below assigns three of these five; `PARENT` and `UNSET` stand in no entry there.
 */
export const INHERITANCE_RULES = table({
  GLOBAL: "global",
  PARENT: "parent",
  UNSET: "unset",
  INHERITED: "inherited",
  NOT_INHERITED: "not-inherited",
});

/**
 * The union of the strings, not of the keys: "not-inherited" fits, "NOT_INHERITED" does not.
 */
export type InheritanceRule = ValueOf<typeof INHERITANCE_RULES>;

/**
 * Short names for the rules that the entries below use; an entry with another rule needs its name
 * added here. A shared prefix does not mean a shared rule: `buttonBorderRadius` is inherited from
 * the layouts around, while `buttonBorderWidth` comes from the global style.
 */
const { GLOBAL, INHERITED, NOT_INHERITED } = INHERITANCE_RULES;

/**
 * From where a style property may take its value when neither the widget nor its type's defaults set it:
 * from the community's global style, from the layouts around the widget, or from neither.
 * A property without a rule is not drawn from outside.
 */
export const INHERITANCE_CONFIG = table({
  activeFontColor: NOT_INHERITED,
  activeBackgroundColor: NOT_INHERITED,
  backgroundColor: NOT_INHERITED,
  backgroundImage: NOT_INHERITED,
  backgroundRepeat: NOT_INHERITED,
  backgroundSize: NOT_INHERITED,
  secondaryBackgroundColor: NOT_INHERITED,
  contentWidth: NOT_INHERITED,
  contentMaxWidth: NOT_INHERITED,
  logoHeight: NOT_INHERITED,
  logoWidth: NOT_INHERITED,
  maxHeight: NOT_INHERITED,
  widgetWidth: NOT_INHERITED,

  alignment: INHERITED,
  buttonBorderRadius: INHERITED,
  buttonColor: INHERITED,
  buttonFontFamily: INHERITED,
  buttonFontSize: INHERITED,
  buttonLineHeight: INHERITED,
  buttonFontWeight: INHERITED,
  menuLineHeight: INHERITED,
  menuFontWeight: INHERITED,

  borderRadius: GLOBAL,
  borderStyle: GLOBAL,
  borderWidth: GLOBAL,
  buttonBackgroundColor: GLOBAL,
  buttonBackgroundImage: GLOBAL,
  buttonBorderWidth: GLOBAL,
  buttonBorderStyle: GLOBAL,
  buttonBorderColor: GLOBAL,
  buttonHeight: GLOBAL,
  buttonWidth: GLOBAL,
  dropdownBackgroundColor: GLOBAL,
  dropdownBorderColor: GLOBAL,
  dropdownBorderStyle: GLOBAL,
  dropdownBorderWidth: GLOBAL,
  dropdownBorderRadius: GLOBAL,
  dropdownColor: GLOBAL,
  dropdownFontFamily: GLOBAL,
  dropdownFontSize: GLOBAL,
  dropdownFontWeight: GLOBAL,
  dropdownLineHeight: GLOBAL,
  dropdownHeight: GLOBAL,
  dropdownWidth: GLOBAL,
  dropdownPaddingTop: GLOBAL,
  dropdownPaddingRight: GLOBAL,
  dropdownPaddingBottom: GLOBAL,
  dropdownPaddingLeft: GLOBAL,
  fontColor: GLOBAL,
  fontFamily: GLOBAL,
  fontSize: GLOBAL,
  fontWeight: GLOBAL,
  headingFontColor: GLOBAL,
  headingFontFamily: GLOBAL,
  headingFontSize: GLOBAL,
  headingLineHeight: GLOBAL,
  headingFontWeight: GLOBAL,
  lineHeight: GLOBAL,
  linkFontColor: GLOBAL,
  linkFontFamily: GLOBAL,
  linkFontSize: GLOBAL,
  linkFontWeight: GLOBAL,
  linkLineHeight: GLOBAL,
  portraitShape: GLOBAL,
  subheadingFontFamily: GLOBAL,
  subheadingFontSize: GLOBAL,
  subheadingFontColor: GLOBAL,
  subheadingLineHeight: GLOBAL,
  subheadingFontWeight: GLOBAL,
});

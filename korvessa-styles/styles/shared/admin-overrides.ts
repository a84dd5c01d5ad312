import variables from "korvessa-styles/styles/variables";
import type { StyleValues } from "korvessa-utilities/common/styles";

const { fonts, colors, borderRadius } = variables;
const { admin, ...palette } = colors;

/** How controls look on the admin site's own screens. */
export const settingsOverrides: StyleValues = {
  backgroundColor: colors.white,
  buttonBackgroundColor: colors.orange,
  fontColor: admin.text,
  borderRadius,
  activeBackgroundColor: admin.primary,
  fontSize: "12px",
  fontWeight: "300",
  buttonFontSize: "13px",
  headingFontSize: "23px",
  fontFamily: fonts.admin,
};

/** A style context for sheets on these screens. It has no fonts, so only sheets that read settings and colours fit. */
export const adminStylesOverrides = {
  settings: settingsOverrides,
  userSettings: settingsOverrides,
  defaultSettings: settingsOverrides,
  inheritedSettings: settingsOverrides,
  userInheritedSettings: settingsOverrides,
  theme: {
    colors: {
      ...palette,
      primary: colors.green,
      secondary: colors.orange,
      backgroundColor: colors.white,
      fontColor: admin.text,
    },
  },
};

/*
 * Gives tests a complete style context with one theme and empty settings, so that a test's styles
 * come from what it adds itself.
 */
import type { StyleContext } from "korvessa-utilities/common/styles";

/**
 * Serves both as the default and as the resulting theme, and lends its name to the current theme,
 * so the three agree.
 */
const theme = {
  name: "GREENCON",
  colors: {},
  fonts: { heading: "maven", regular: "openSans" },
  fontSize: "14px",
  fontWeight: 400,
};

/** A style context for tests, in which nothing is set. */
export const styleContext: StyleContext = {
  defaultThemeSettings: theme,
  userThemeSettings: {},
  theme,
  settings: {},
  globalSettings: {},
  inheritedSettings: {},
  userInheritedSettings: {},
  defaultSettings: {},
  userSettings: {},
  currentTheme: theme.name,
  isMobile: false,
};

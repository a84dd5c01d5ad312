// Loaded by its name alone, the kit brings this module with whatever is used of it.
import "korvessa-vendor/antd";
import { ConfigProvider, theme as themes } from "antd";
import type { ThemeConfig } from "antd";
import { provideDresser } from "korvessa-vendor/antd/theme";
import type { KitLook } from "korvessa-vendor/antd/theme";

const configOf = (look: KitLook) =>
  ({
    algorithm: look.isDark ? themes.darkAlgorithm : themes.defaultAlgorithm,
    token: {
      colorPrimary: look.accent,
      colorInfo: look.accent,
      colorLink: look.link,
      colorError: look.danger,
      colorBgBase: look.ground,
      colorTextBase: look.ink,
      colorBgContainer: look.field,
      colorBgElevated: look.raised,
      colorBorder: look.line,
      colorBorderSecondary: look.rule,
      colorSplit: look.rule,
      colorTextPlaceholder: look.placeholder,
      fontFamily: look.font,
      fontSize: look.fontSize,
      borderRadius: look.radius,
      controlHeightLG: look.controlHeight,
    },
    // The kit writes white on its accent.
    components: {
      Button: { primaryColor: look.onAccent },
      Checkbox: { colorWhite: look.onAccent },
      Radio: { colorWhite: look.onAccent },
      Steps: { colorTextLightSolid: look.onAccent },
      DatePicker: { colorTextLightSolid: look.onAccent },
      Rate: { starColor: look.accent },
    },
  }) satisfies ThemeConfig;

provideDresser({
  themeOf(look) {
    const { algorithm, token, components } = configOf(look);
    const design = themes.getDesignToken({ algorithm, token });
    return { token, override: { override: design, ...components }, components, hashed: true };
  },
  dressNotices: (look) => ConfigProvider.config({ theme: configOf(look) }),
});

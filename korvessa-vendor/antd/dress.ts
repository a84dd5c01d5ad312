// Loaded by its name alone, the kit brings this module with whatever is used of it.
import "korvessa-vendor/antd";
import { ConfigProvider, theme as themes } from "antd";
import type { ThemeConfig } from "antd";
import { defaultConfig } from "antd/es/theme/context.js";
import { provideDress } from "korvessa-vendor/antd/theme";
import type { KitLook } from "korvessa-vendor/antd/theme";

const LINE_HEIGHT = 1.5;

/** As high as a text input, for which the kit has to know how high its text is; with an arrow that is seen. */
const selectOf = ({ controlFontSize, placeholder }: KitLook) => ({
  fontSizeLG: controlFontSize,
  lineHeightLG: LINE_HEIGHT,
  fontHeightLG: LINE_HEIGHT * controlFontSize,
  colorTextQuaternary: placeholder,
});

const configOf = (look: KitLook) =>
  ({
    algorithm: look.isDark ? themes.darkAlgorithm : themes.defaultAlgorithm,
    token: {
      colorPrimary: look.accent,
      colorInfo: look.accent,
      // The kit would make them darker under the pointer, and unreadable on a dark page.
      colorLink: look.link,
      colorLinkHover: look.link,
      colorLinkActive: look.link,
      // The ring around what has the focus, which the kit draws paler than can be seen.
      colorPrimaryBorder: look.link,
      lineWidthFocus: 2,
      colorError: look.danger,
      colorBgBase: look.ground,
      colorTextBase: look.ink,
      // As what is written into other fields: the kit would let the ground through.
      colorText: look.ink,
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
      Button: { primaryColor: look.onAccent, fontWeight: 600, contentFontSizeLG: look.fontSize },
      Input: { inputFontSizeLG: look.controlFontSize },
      InputNumber: { inputFontSizeLG: look.controlFontSize },
      Select: selectOf(look),
      Checkbox: { colorWhite: look.onAccent },
      Radio: { colorWhite: look.onAccent },
      Steps: { colorTextLightSolid: look.onAccent, colorTextDescription: look.placeholder },
      DatePicker: {
        colorTextLightSolid: look.onAccent,
        inputFontSizeLG: look.controlFontSize,
        colorTextQuaternary: look.placeholder,
      },
      // Set off from the page, in its own two colours.
      Tooltip: { colorBgSpotlight: look.ink, colorTextLightSolid: look.ground },
      // Stars that nobody has given yet must be seen, too.
      Rate: { starColor: look.accent, starBg: look.line },
    },
  }) satisfies ThemeConfig;

// The kit's notices lose their place on the page when their first theme comes after the first of them, and none is seen
// again: they have one from the start.
ConfigProvider.config({ theme: {} });

/** The kit's components take their theme from here, where nothing around them gives another one. */
provideDress((look) => {
  const config = configOf(look);
  const { algorithm, token, components } = config;
  const override = { override: themes.getDesignToken({ algorithm, token }), ...components };
  Object.assign(defaultConfig, { token, override, components });
  // Notices and messages are no part of the page's tree.
  ConfigProvider.config({ theme: config });
});

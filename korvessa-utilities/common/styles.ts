/** How widgets are styled: what people set, what comes from around, and the sheet that is made of both. */
export {
  computeStyles,
  omitTransparentValues,
  type StyleLayers,
  type StyleOptions,
  type StyleValues,
} from "korvessa-utilities/common/style-layers";
export {
  getStyleSettingOrEmpty,
  isEmptyStyleSetting,
  type StyledCommunity,
  type StyleSetting,
  type ThemeChanges,
} from "korvessa-utilities/common/style-setting";
export {
  computeStyleFromWidgetData,
  type Sheet,
  type StyleComputation,
  styleComputation,
  type StyleContext,
  type Theme,
  type WidgetData,
} from "korvessa-utilities/common/widget-style";

/** How widgets are styled: what people set, what comes from around, and the sheet that is made of both. */
export {
  computeStyles,
  isEmpty as isEmptyLayer,
  mergeStyles,
  omitTransparentValues,
  type StyleLayers,
  type StyleOptions,
  type StyleValues,
} from "korvessa-utilities/common/style-layers";
export {
  findStyledAncestors,
  findStyledCommunity,
  type StyledAncestor,
} from "korvessa-utilities/common/style-documents";
export {
  getStyleSettingOrEmpty,
  isEmptyStyleSetting,
  type StyledCommunity,
  type StyleSetting,
  type ThemeChanges,
  type WidgetConfig,
} from "korvessa-utilities/common/style-setting";
export {
  computeStyleFromWidgetData,
  styleComputation,
  type StyleContext,
  type Theme,
} from "korvessa-utilities/common/widget-style";

/*
 * Describes the records from which a widget's style is made, and tells whether a setting holds
 * anything. A setting counts as empty when its styles, its mobile styles and its theme's colors
 * and fonts all lack values. Where a widget has no setting, one is built from the widget and its
 * community, so that later steps can read an id, a type and dates in either case.
 */
import { randomId } from "korvessa-platform/random";
import type { StyleSetting as StoredStyleSetting } from "korvessa-schema/models/style-setting";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import type { ThemeSchema } from "korvessa-schema/types/theme-attributes";
import { isEmpty, type StyleValues } from "korvessa-utilities/common/style-layers";
import { generateWidgetStyleType } from "korvessa-utilities/common/widgets-utils";
import { STYLE_SETTINGS } from "korvessa-utilities/constants/style-settings";
import WIDGETS from "korvessa-utilities/constants/widgets";

export type ThemeChanges = DocumentOf<typeof ThemeSchema>;

export type StyleSetting = Readonly<StoredStyleSetting<StyleValues>> &
  Readonly<{ _id: string; theme?: ThemeChanges | undefined }>;

/** Whether nobody has set anything in a style setting. */
export const isEmptyStyleSetting = ({
  styles,
  mobileStyles,
  theme,
}: Readonly<Pick<StyleSetting, "styles" | "mobileStyles" | "theme">>): boolean =>
  [styles, mobileStyles, theme?.colors, theme?.fonts].every(isEmpty);

/** What a widget's style depends on. */
export type WidgetConfig = Readonly<{
  _id: string;
  widgetType?: string | undefined;
  styleSettingId?: string | null | undefined;
  /** The widget that holds this one. */
  parentId?: string | null | undefined;
  createdAt?: Date | undefined;
  updatedAt?: Date | undefined;
}>;

export type StyledCommunity = Readonly<{
  _id: string;
  theme?: string | undefined;
  createdAt?: Date | undefined;
  /**
   * The finder for communities recognizes a record by this method, so a community without it is
   * not found.
   */
  getGlobalStyleSetting(): StyleSetting;
}>;

/**
 * A missing widget, one without a type and the root of the layouts all stand for the community as
 * a whole, so a setting built for them gets the global type.
 */
const isStyledByCommunity = (widgetConfig: WidgetConfig | null | undefined): boolean =>
  !widgetConfig?.widgetType || widgetConfig.widgetType === WIDGETS.LAYOUTS;

type StyleOwners = Readonly<{
  styleSetting?: StyleSetting | null | undefined;
  widgetConfig?: WidgetConfig | null | undefined;
  /**
   * Only the id and the creation date are read, so a caller need not have a community with its
   * operations.
   */
  community: Readonly<Pick<StyledCommunity, "_id" | "createdAt">>;
  type?: string | undefined;
}>;

/** A widget without a style setting is styled as if it had one in which nothing is set. */
export function getStyleSettingOrEmpty({
  styleSetting,
  widgetConfig,
  community,
  type = isStyledByCommunity(widgetConfig)
    ? STYLE_SETTINGS.GLOBAL
    : generateWidgetStyleType(widgetConfig?.widgetType ?? ""),
}: StyleOwners): StyleSetting {
  // A given setting is returned as the same object, whatever the type says. A built one takes the
  // widget's id and dates, so a widget updated at 7 gives a setting updated at 7; without such a
  // date the community's creation date is used. Without a widget the id is random and differs from
  // call to call.
  return (
    styleSetting ?? {
      _id: widgetConfig?._id ?? randomId(),
      type,
      styles: {},
      mobileStyles: {},
      theme: {},
      communityId: community._id,
      createdAt: widgetConfig?.createdAt ?? community.createdAt,
      updatedAt: widgetConfig?.updatedAt ?? community.createdAt,
    }
  );
}

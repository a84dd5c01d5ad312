/*
 * Wraps a view so that it gets a widget's configuration, its community and the style computed from
 * both. Props pass first through the choice between a given communityId and the community around
 * the widget, then through the device data, and then reach find, which reads the collections. When
 * a record or a needed part of the style is missing, find returns without calling onData, so the
 * view gets nothing yet. Options decide whether the style props and the saved filter come along.
 */
import type { Collections } from "korvessa-platform/collection/registry";
import { getCollection } from "korvessa-platform/collection/registry";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { withDeviceData } from "korvessa-ui/composers/with-device-data/with-device-data";
import "korvessa-ui/composers/with-widget-data/compute-style-settings";
import { getCssStyles } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import type { Css } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import { outerElementOf } from "korvessa-ui/composers/with-widget-data/outer-element";
import type { OuterElement } from "korvessa-ui/composers/with-widget-data/outer-element";
import type { Community } from "korvessa-ui/contexts/community";
import type { DeviceData } from "korvessa-ui/hooks/use-device-data";
import { compose } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { computeStyleFromWidgetData } from "korvessa-utilities/common/styles";
import type { StyleContext, StyleSetting } from "korvessa-utilities/common/styles";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { getDisplayName } from "korvessa-vendor/composers";
import type { ComponentType } from "korvessa-vendor/react";

type RecordIn<Name extends keyof Collections> = Collections[Name]["record"];

/** What the view of a widget gets. */
export type WidgetProps = Readonly<{
  widgetConfig: RecordIn<"widgetConfigs">;
  community: Community;
  styleSettingsByType: StyleContext;
  extraWidgetConfigInfo: Readonly<{ backgroundImage?: RecordIn<"images"> | undefined }>;
  /** The name of its outer element. Never that of the widget around it. */
  tagName: OuterElement | undefined;
  /** The filter that an administrator has saved for the widget, where it was asked for. */
  widgetConfigFilter?: RecordIn<"filters"> | undefined;
}>;

export type StyledWidgetProps = WidgetProps &
  Readonly<{ globalStyleSetting: StyleSetting; styleSetting: StyleSetting; css: Css }>;

type Options = Readonly<{
  /** Who asks, for warnings. */
  widgetComponentName?: string;
  /** For views that do not name their parts. */
  skipStyles?: boolean;
  shouldGetFilter?: boolean;
}>;

type Needed = Readonly<{ widgetConfigId: string; communityId?: string; community?: Community }>;

/**
 * Adds a widget's configuration and style, and puts its style sheet into the page. The widget is drawn when the
 * community and its configuration have arrived.
 */
export function withWidgetData(
  options: Options & Readonly<{ skipStyles: true }>,
): Composer<WidgetProps & DeviceData, Needed>;
/**
 * The overload for skipStyles has to stand first. Options admits skipStyles too, so a call with it
 * would otherwise match this signature and be promised css and settings that find does not pass
 * on.
 */
export function withWidgetData(options?: Options): Composer<StyledWidgetProps & DeviceData, Needed>;
export function withWidgetData({
  widgetComponentName = "Unnamed",
  skipStyles = false,
  shouldGetFilter = false,
}: Options = {}) {
  const find = (
    { widgetConfigId, communityId, community: given, isMobile }: Needed & Readonly<{ isMobile: boolean }>,
    onData: OnData<WidgetProps & Partial<StyledWidgetProps>>,
  ) => {
    // A community record that was handed in wins over the id, so nothing is looked up for it.
    const community = given ?? getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId ?? "");
    const widgetConfig = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).findOne(widgetConfigId);
    // Runs before the check below, so both records may still be missing here; the community is
    // passed as null then, and the configuration as an undefined entry under its id.
    const { styleSettingsByType, jssStyles, styleSetting, globalStyleSetting, stylesVersion, stylesScope } =
      computeStyleFromWidgetData({
        widgetComponentName,
        widgetConfigId,
        widgetConfigs: { [widgetConfigId]: widgetConfig },
        community: community ?? null,
        isMobile,
      });
    if (!community || !widgetConfig || !styleSettingsByType || !jssStyles || !styleSetting) return;
    // The version falls back to 0 when none was computed, while an undefined scope is left out
    // altogether.
    const css = getCssStyles({
      jssStyles,
      stylesId: styleSetting._id,
      stylesVersion: stylesVersion ?? 0,
      ...(stylesScope !== undefined && { scope: stylesScope }),
    });
    // Typing the record as a Hero configuration makes backgroundImageId readable for a widget of
    // whatever kind; where it is absent, no image is looked up.
    const { backgroundImageId }: WidgetConfigOf<"Hero"> = widgetConfig;
    onData(null, {
      widgetConfig,
      community,
      styleSettingsByType,
      tagName: outerElementOf(widgetConfig),
      extraWidgetConfigInfo: {
        backgroundImage: backgroundImageId
          ? getCollection(COLLECTIONS_NAMES.IMAGES).findOne(backgroundImageId)
          : undefined,
      },
      widgetConfigFilter: shouldGetFilter
        ? getCollection(COLLECTIONS_NAMES.FILTERS).findByWidgetConfigId(widgetConfigId).fetch()[0]
        : undefined,
      ...(!skipStyles && { globalStyleSetting, styleSetting, css }),
    });
  };
  // Device data comes first because find needs isMobile, and isMobile is watched because the style
  // depends on it.
  const withData = compose(
    withDeviceData({ name: "WidgetDataRenderer" }),
    composeWhileDrawn(
      find,
      { propsToWatch: ["widgetConfigId", "isMobile", "community"] },
      { composerName: "withWidgetDataTrackerMapper" },
    ),
  );
  return (View: ComponentType<object>): ComponentType<Needed> => {
    // Both components are made once for each view. Made while drawing, they would be new types to
    // React each time, and the widget would be mounted afresh and lose its state.
    const Widget = withData(View);
    const InCommunity = communityAware()(Widget);
    const WithWidgetData = (props: Needed) =>
      props.communityId ? <Widget {...props} /> : <InCommunity {...props} />;
    WithWidgetData.displayName = `withWidgetData(${getDisplayName(View)})`;
    return WithWidgetData;
  };
}

export default withWidgetData;

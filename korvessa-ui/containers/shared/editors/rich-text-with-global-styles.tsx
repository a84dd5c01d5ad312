import { LabeledRichText } from "korvessa-ui/components/forms/formatted/labeled/rich-text";
import {
  computeInheritedSettings,
  computeStylesSettings,
} from "korvessa-ui/composers/with-widget-data/compute-style-settings";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useDeviceData } from "korvessa-ui/hooks/use-device-data";
import { findStyleSetting } from "korvessa-utilities/common/style-documents";
import type { WidgetConfig } from "korvessa-utilities/common/style-setting";
import { omit } from "korvessa-vendor/lodash";
import { useMemo } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

type Props = ComponentProps<typeof LabeledRichText> &
  Readonly<{
    /** The widget in which the text will be read. */
    widgetConfig?: WidgetConfig | undefined;
  }>;

/** The settings in which the text will be read: those of its widget, else those of the whole community. */
function useTextStyles(widgetConfig: WidgetConfig | undefined) {
  const community = useCommunity();
  const { isMobile } = useDeviceData();
  return useMemo(() => {
    if (!community) return {};
    const globalStyleSetting = community.getGlobalStyleSetting();
    const styleSetting = findStyleSetting(widgetConfig?.styleSettingId) ?? globalStyleSetting;
    const sources = { styleSetting, widgetConfig, globalStyleSetting, community, isMobile };
    const compute = styleSetting === globalStyleSetting ? computeStylesSettings : computeInheritedSettings;
    // How a text is aligned, its widget alone says.
    const inheritedSettings = omit(compute(sources), "alignment");
    return { globalStyleSetting, styleSetting, inheritedSettings };
  }, [community, widgetConfig, isMobile]);
}

/** A field for rich text whose toolbar knows the fonts and colours that the text has by itself. */
function RichTextWithGlobalStyles({ widgetConfig, field, ...rest }: Props) {
  return <LabeledRichText {...rest} field={{ ...useTextStyles(widgetConfig), ...field }} />;
}

export default RichTextWithGlobalStyles;

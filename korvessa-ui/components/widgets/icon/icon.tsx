/*
 * Draws one font icon in a widget frame, inside a link where the configuration yields a path and
 * bare where it does not.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";

/** A single icon, which may lead somewhere. */
function Icon({ styleName, tagName, style, widgetConfig }: WidgetViewProps<"Icon">) {
  const path = widgetConfig.getPath("route");
  const icon = widgetConfig.icon ?? "";
  // The icon itself is hidden from screen readers, so its class gives the link its spoken name:
  // "fa-map-marker" becomes "map marker". Just a leading "fa-" is cut.
  const name = icon.replace(/^fa-/, "").replaceAll("-", " ");
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
      <span {...styleName("icon")}>
        {path ? (
          <AppLink to={path} aria-label={name}>
            <i className={`fal ${icon}`} aria-hidden />
          </AppLink>
        ) : (
          <i className={`far ${icon}`} aria-hidden />
        )}
      </span>
    </WidgetFrame>
  );
}

export default styleNames()(Icon);

/*
 * Puts a message board into a widget frame. The composed part lifts the forum and heading settings
 * out of widgetConfig into props of their own, and the view then divides the props between frame
 * and board.
 */
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { getDefaultMessageListHeading } from "korvessa-ui/components/shared/widget-headings";
import { Messages } from "korvessa-ui/containers/messages/messages";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import type { ComponentProps } from "korvessa-vendor/react";

/**
 * The frame takes styleName, tagName and style; whatever else arrives is spread into Messages, so
 * a prop added by a composer ends up there too.
 */
type Props = WidgetViewProps<"MessagesList"> & ComponentProps<typeof Messages>;

/** The messages of a forum, of the page's meeting or of the whole community. */
const MessagesList = ({ styleName, tagName, style, ...board }: Props) => (
  <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
    <Messages {...board} />
  </WidgetFrame>
);

/**
 * Only the usual heading is dropped on a phone. A heading set in widgetConfig is passed on there
 * as well.
 */
export default compose(
  widget("MessagesList"),
  adds(
    "withForum",
    ({ widgetConfig, isMobile }: Pick<Props, "widgetConfig"> & Pick<WidgetPlace, "isMobile">) => ({
      heading: widgetConfig.heading,
      // On a phone the page's name stands over it already.
      usualHeading: isMobile ? undefined : getDefaultMessageListHeading(),
      forumId: widgetConfig.forumId,
      forumMode: widgetConfig.forumMode,
      sortBy: widgetConfig.sortBy,
    }),
  ),
  styleNames(),
)(MessagesList);

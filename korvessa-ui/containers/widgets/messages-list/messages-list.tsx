import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { Messages } from "korvessa-ui/containers/messages/messages";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import type { ComponentProps } from "korvessa-vendor/react";

type Props = WidgetViewProps & ComponentProps<typeof Messages>;

/** The messages of a forum, of the page's meeting or of the whole community. */
const MessagesList = ({ styleName, tagName, style, ...board }: Props) => (
  <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
    <Messages {...board} />
  </WidgetFrame>
);

export default compose(
  widget("MessagesList"),
  adds("withForum", ({ widgetConfig }: Pick<WidgetViewProps, "widgetConfig">) => ({
    forumId: textOf(widgetConfig, "forumId"),
    forumMode: textOf(widgetConfig, "forumMode"),
    sortBy: memberOf(widgetConfig, "sortBy"),
  })),
  styleNames(),
)(MessagesList);

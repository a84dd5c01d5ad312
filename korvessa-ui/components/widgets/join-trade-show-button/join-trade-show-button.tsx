/*
 * Draws a button in a wrapper of the given tag when the meeting is a child trade show, and nothing
 * otherwise, also when there is no meeting. A click hands the meeting and the visitor's props to
 * enterTradeShow, which decides whether a membership must come first.
 */
import { DEFAULT_JOIN_TRADE_SHOW_BUTTON_LABEL } from "korvessa-schema/models/widget-configs/join-trade-show-button";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { enterTradeShow } from "korvessa-ui/components/widgets/join-trade-show-button/enter-trade-show";
import type { Visitor } from "korvessa-ui/components/widgets/join-trade-show-button/enter-trade-show";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { createElement } from "korvessa-vendor/react";

/**
 * The members of Visitor are not named in the component's parameters: they gather in its rest
 * argument and go to enterTradeShow from there.
 */
type Props = WidgetViewProps<"JoinTradeShowButton"> &
  Visitor &
  Readonly<{ meeting?: RecordIn<"meetings"> | undefined }>;

/** The way into an organisation's booth, while it is open. */
export const JoinTradeShowButtonWidget = styleNames()(
  ({ styleName, tagName = "section", style, widgetConfig, meeting, ...visitor }: Props) =>
    meeting?.isChildTradeShow
      ? createElement(
          tagName,
          { ...styleName("section"), style },
          <AppLink {...styleName("button")} onClick={() => enterTradeShow(meeting, visitor)}>
            {widgetConfig.label || DEFAULT_JOIN_TRADE_SHOW_BUTTON_LABEL}
          </AppLink>,
        )
      : null,
);

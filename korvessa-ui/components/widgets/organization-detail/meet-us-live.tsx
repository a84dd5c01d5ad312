/*
 * Shows a section with a button into the organisation's live meeting. The wrappers at the end
 * supply styles, a scroll target and the trade show data, and the component shows nothing unless
 * the first meeting belongs to a trade show. A click passes that meeting and the remaining props
 * to the function that enters it.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { enterTradeShow } from "korvessa-ui/components/widgets/join-trade-show-button/enter-trade-show";
import type { Visitor } from "korvessa-ui/components/widgets/join-trade-show-button/enter-trade-show";
import scrollTarget from "korvessa-ui/composers/scroll-target/scroll-target";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { withTradeShow } from "korvessa-ui/containers/widgets/join-trade-show-button/with-trade-show";
import { compose } from "korvessa-ui/util/compose/composer";
import type { MouseEvent } from "korvessa-vendor/react";

type Props = Visitor &
  Readonly<{
    /**
     * Only the first one is looked at, whatever the length of the list.
     */
    meetings?: readonly RecordIn<"meetings">[];
    tradeshowHelpText?: string | undefined;
    styleName: StyleName;
  }>;

/** Leads into the organisation's live meeting of the trade show, while there is one. */
function MeetUsLive({ meetings: [meeting] = [], tradeshowHelpText, styleName, ...visitor }: Props) {
  // A missing or empty list leaves meeting undefined, and the optional chain sends that case the
  // same way as a meeting of another kind.
  if (!meeting?.isChildTradeShow) return null;
  // The link serves as a button, so its own navigation is stopped before the meeting is entered.
  const enter = (event: MouseEvent): void => {
    event.preventDefault();
    enterTradeShow(meeting, visitor);
  };
  return (
    <section {...styleName("section", "meetUsLive", "m-bordered")}>
      <h3 {...styleName("heading")}>Meet us live</h3>
      {tradeshowHelpText && (
        <p className="help-text">
          <Icon name="far fa-info-circle" />
          &nbsp;
          {tradeshowHelpText}
        </p>
      )}
      <AppLink {...styleName("button", "m-small")} onClick={enter}>
        Enter Video Meeting
      </AppLink>
    </section>
  );
}

export const MeetUsLiveContainer = compose(
  styleNames(),
  scrollTarget({
    // Names the target after the widget, so the id abc gives widget-abc.
    getName: ({ widgetConfig }: Readonly<{ widgetConfig?: Readonly<{ _id: string }> | undefined }>) =>
      `widget-${widgetConfig?._id}`,
  }),
  withTradeShow,
)(MeetUsLive);

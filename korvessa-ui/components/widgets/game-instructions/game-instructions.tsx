/*
 * Shows the heading, the period and the instructions from a community's game settings. Without
 * settings it draws nothing, and each part that is missing is left out or, for the heading,
 * replaced by "Game".
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { Community } from "korvessa-ui/contexts/community";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";

/**
 * TagName is used for the frame when it is given; otherwise the ordinary tagName takes its place.
 */
type Props = Omit<WidgetViewProps, "widgetConfig"> &
  Readonly<{ community: Community; TagName?: string | undefined }>;

const DAY = { usFormat: "MMM D, YYYY", format: "D MMM, YYYY" };

/** When and how the community's game is played. */
const GameInstructionsWidget = styleNames()(({ community, styleName, tagName, TagName = tagName }: Props) => {
  const format = useDateTimeFormatter({ defaultDateFormat: DAY });
  const { gameSettings } = community;
  // Comes after the formatter hook, which must run at each drawing even when there is nothing to
  // show.
  if (!gameSettings) return null;
  const { heading, instructions } = gameSettings;
  const period = [community.gameStartsAtMoment(), community.gameEndsAtMoment()];
  // A missing day adds no entry. Two days are joined by " - ", one stands alone without the dash,
  // and with none the line is not drawn.
  const days = period.flatMap((day) => (day ? format(day, { showDate: true }) : []));
  return (
    <WidgetFrame styleName={styleName} tagName={TagName}>
      <div {...styleName("content")}>
        <div {...styleName("icon")}>
          <Icon name="fal fa-gamepad" />
        </div>
        <div>
          <h3>{heading || "Game"}</h3>
          {days.length > 0 && <h5 className="play-period">{days.join(" - ")}</h5>}
          {instructions?.trim() && <RenderHtml html={instructions} />}
        </div>
      </div>
    </WidgetFrame>
  );
});

export default GameInstructionsWidget;

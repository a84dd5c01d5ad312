/*
 * Shows surveys inside a widget's frame. The composers bring the configuration, derive a context
 * id from it, and add the current person and the style names.
 */
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import { Surveys } from "korvessa-ui/containers/surveys/survey";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { adds, compose } from "korvessa-ui/util/compose/composer";

type Props = WidgetViewProps<"Survey"> &
  Omit<WidgetPlace, "widgetConfig"> &
  Readonly<{ contextId: string; personId?: string | null | undefined }>;

/**
 * The tag and the style are taken out for the frame, so `Surveys` does not get them; `styleName`
 * reaches both.
 */
const SurveyWidget = ({ tagName, style, ...props }: Props) => (
  <WidgetFrame styleName={props.styleName} tagName={tagName} style={style} className="widget-survey">
    <Surveys {...props} />
  </WidgetFrame>
);

/**
 * The configuration has to come first, because the context id is made of its `_id`: "abc" gives
 * "widget-abc".
 */
export default compose(
  withWidgetData({ widgetComponentName: "Survey" }),
  adds("withContextId", ({ widgetConfig }: Pick<WidgetViewProps, "widgetConfig">) => ({
    contextId: `widget-${widgetConfig._id}`,
  })),
  currentPersonAware(),
  styleNames(),
)(SurveyWidget);

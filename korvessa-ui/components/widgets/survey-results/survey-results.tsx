/*
 * Loads the one poll that `surveyInstanceId` names and shows its results in the widget frame.
 * While the poll loads there is only a delayed placeholder, and when none is found an empty state
 * takes the place of the results. The back button stands above both outcomes, so nobody is stuck
 * on a phone with a poll that is gone.
 */
import { Delayed } from "korvessa-ui/components/shared/delayed";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { Icon } from "korvessa-ui/components/shared/icon";
import { SurveyInstanceResults } from "korvessa-ui/components/surveys/survey-instance-results";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { useDeviceData } from "korvessa-ui/hooks/use-device-data";
import { useSurveysInstances } from "korvessa-ui/hooks/use-surveys-instances";

type Props = WidgetViewProps<"SurveyResults"> & Readonly<{ surveyInstanceId?: string | undefined }>;

/**
 * The fields that are asked of each poll. Code that reads another field of `instance` has to add
 * it here first.
 */
const FIELDS = {
  communityId: 1,
  _id: 1,
  surveyId: 1,
  answersCount: 1,
  position: 1,
  entityId: 1,
  entityCollectionName: 1,
} as const;
/**
 * Kept outside the component so that each render passes on the same object.
 */
const LIST_OPTIONS = { disableResultsCollapse: true } as const;

/** The page has no header, and the phone app no back button of its own. Who has come by a link gets to the poll's place. */
function BackButton({ instance }: Readonly<{ instance: RecordIn<"surveys-instances"> | undefined }>) {
  const appRouter = useAppRouter();
  const { isMobile } = useDeviceData({ name: "SurveyResults" });
  if (!isMobile || !appRouter) return null;
  // Without a poll there is no path to go to, so the fallback is then the start page.
  const leave = (): void => {
    if (appRouter.history.length > 0) appRouter.goBack();
    else appRouter.push(instance?.getPath() ?? "/");
  };
  return (
    <p>
      <button type="button" className="button m-outline" onClick={leave}>
        <Icon name="far fa-chevron-left" /> Back
      </button>
    </p>
  );
}

/** The results of the poll that the address names, on a screen of their own. */
export const SurveyResultsWidget = styleNames()(function SurveyResultsWidget({
  surveyInstanceId,
  styleName,
  tagName,
  style,
}: Props) {
  const { surveyInstances, isLoading } = useSurveysInstances(
    { surveyInstanceId, withPlace: true },
    { fields: FIELDS },
  );
  if (isLoading) return <Delayed />;
  // Without an id whatever the hook returns is ignored, so that no arbitrary poll is shown. An
  // empty list leaves `instance` undefined as well.
  const [instance] = surveyInstanceId ? surveyInstances : [];
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
      <BackButton instance={instance} />
      {instance ? (
        <SurveyInstanceResults
          surveyId={instance.surveyId}
          surveyInstanceId={instance._id}
          listOptions={LIST_OPTIONS}
          styleName={styleName}
        />
      ) : (
        <EmptyState
          icon="fal fa-poll"
          title="This poll is not there"
          text="It was deleted, or it has not begun yet."
        />
      )}
    </WidgetFrame>
  );
});

/*
 * Draws a poll for its keepers, with a head, the results of each question and a row of tools.
 * Survey and questions come through useTracker; open state, position and number of answers come
 * from the instance itself. The tools change nothing locally: they call server methods, and the
 * card shows the outcome once a changed instance comes in. A failed move or toggle ends in a
 * warning, a failed deletion goes back to the confirmation.
 */
import { show } from "korvessa-ui/actions/flashes";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { SurveyInstanceQuestionResults } from "korvessa-ui/components/shared/cards/survey-instance-question-results";
import { ConfirmAction } from "korvessa-ui/components/shared/confirm-action";
import type { ActionProps } from "korvessa-ui/components/shared/confirm-action";
import { Icon } from "korvessa-ui/components/shared/icon";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { useFocusBeside } from "korvessa-ui/hooks/use-focus-return";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { AppDispatch } from "korvessa-ui/store-state";
import { whyFailed } from "korvessa-ui/util/why-failed";
import { APP_PATHS, APP_SUB_PATHS } from "korvessa-utilities/constants/app-paths";
import { FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import type { ReactNode } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

/**
 * The card does not edit by itself: it reports the id, and its owner opens the form.
 */
export type SurveyInstanceCardProps = Readonly<{
  surveyInstance: RecordIn<"surveys-instances">;
  /** How many are asked in the same place. */
  surveyInstanceCount: number;
  styleName?: StyleName | undefined;
  /**
   * Turns off the Edit button alone; moving, closing and deleting stay possible.
   */
  disableEdit?: boolean | undefined;
  setEditSurveyInstanceId: (surveyInstanceId: string) => void;
  onEditClick?: ((surveyInstance: RecordIn<"surveys-instances">) => void) | undefined;
}>;

type ToolProps = Readonly<{
  icon: string;
  label: string;
  disabled?: boolean | undefined;
  onClick: () => void;
  children?: ReactNode;
}>;

/**
 * The rest holds disabled and onClick. The label is tooltip and spoken name in one, so a tool with
 * only an icon can still be understood.
 */
const Tool = ({ icon, label, children, ...rest }: ToolProps) => (
  <button type="button" className="poll_action" title={label} aria-label={label} {...rest}>
    <Icon name={`far ${icon}`} /> {children}
  </button>
);

/**
 * ConfirmAction supplies the onClick, so a press opens the question first and does not delete at
 * once.
 */
const DeleteTool = ({ onClick }: ActionProps) => (
  <button type="button" className="poll_action m-danger" onClick={onClick}>
    <Icon name="far fa-trash-alt" /> Delete
  </button>
);

/**
 * A missing count reads as "0 answers", and 1 as "1 answer".
 */
const answersText = (count = 0): string => (count === 1 ? "1 answer" : `${count} answers`);

/** A poll for those who look after it: how it stands, and what they can do with it. */
export function SurveyInstanceCard({
  surveyInstance,
  surveyInstanceCount,
  styleName = styleNameDefault,
  disableEdit = false,
  setEditSurveyInstanceId,
  onEditClick,
}: SurveyInstanceCardProps) {
  const dispatch = useDispatch<AppDispatch>();
  const beside = useFocusBeside();
  // Each method has its own loading flag: a running toggle blocks only its own button, a running
  // move both arrows.
  const { call: toggleIsClosed, isLoading: isTurning } = useMethod("surveys/surveys#toggleIsClosed");
  const { call: move, isLoading: isMoving } = useMethod("surveys/surveysInstances#move");
  const { call: remove } = useMethod("surveys/surveys#delete");
  // Positions count from 0. Among three polls the one at 0 cannot go up, and the one at 2, which
  // is surveyInstanceCount - 1, cannot go down.
  const { _id: surveyInstanceId, position = 0, isClosed = false, answersCount } = surveyInstance;
  // What a colleague has just made arrives piece by piece.
  const { survey, questions } = useTracker(() => {
    // The survey may not be there yet; then the title stays empty and there are no questions to
    // draw.
    const survey = surveyInstance.getSurvey();
    return { survey, questions: survey?.getAttributes() ?? [] };
  }, [surveyInstance]);
  // Shared by move and toggle. Without this catch a refused call would be an unhandled rejection,
  // and the user would see nothing.
  const warn = (error: unknown): void => dispatch(show(whyFailed(error), FLASH_WARNING));
  // Takes the step and gives back the click handler: at position 2, moveBy(-1) sends position 1.
  // The arrows are off at both ends, so the result stays within the list.
  const moveBy = (step: number) => (): void =>
    void move({ surveyInstanceId, position: position + step }).catch(warn);
  // The id is set before the optional callback runs, which gets the whole instance.
  const edit = (): void => {
    setEditSurveyInstanceId(surveyInstanceId);
    onEditClick?.(surveyInstance);
  };
  // Flags that are off leave false or undefined behind, and the filter drops them. The first entry
  // is text in either case, so there is at least one note. The texts differ from each other and
  // can serve as keys.
  const notes = [
    isClosed ? "Closed" : "Open",
    surveyInstance.onlySpeakersCanViewResults && "Results for speakers only",
    surveyInstance.hideFromAttendeesUntilSessionStart && "Hidden until the session starts",
  ].filter((note) => note !== false && note !== undefined);
  // The toggle sends the state that is wanted, not a mere request to flip. When deleting, success
  // calls done with no argument, so the method's result is not passed on, while a failure hands
  // done the error.
  return (
    <article className="poll" data-cy="poll-card" {...beside}>
      <header className="poll_head">
        <h3 className="poll_title">{survey?.name}</h3>
        <p className="poll_notes">
          {notes.map((note) => (
            <span key={note} className={note === "Open" ? "poll_label m-open" : "poll_label"}>
              {note}
            </span>
          ))}
          <span className="poll_date">{answersText(answersCount)}</span>
        </p>
        {surveyInstanceCount > 1 && (
          <span className="poll_order">
            <Tool
              icon="fa-chevron-up"
              label="Move up"
              disabled={isMoving || position <= 0}
              onClick={moveBy(-1)}
            />
            <Tool
              icon="fa-chevron-down"
              label="Move down"
              disabled={isMoving || position >= surveyInstanceCount - 1}
              onClick={moveBy(1)}
            />
          </span>
        )}
      </header>
      <div className="poll_chart">
        {questions.map((question) => (
          <SurveyInstanceQuestionResults key={question._id} {...{ surveyInstance, question }} />
        ))}
      </div>
      <footer className="poll_actions">
        <Tool icon="fa-pen" label="Edit" disabled={disableEdit} onClick={edit}>
          Edit
        </Tool>
        <Tool
          icon={isClosed ? "fa-lock-open" : "fa-lock"}
          label={isClosed ? "Open again" : "Close"}
          disabled={isTurning}
          onClick={() => void toggleIsClosed({ surveyInstanceId, isClosed: !isClosed }).catch(warn)}
        >
          {isClosed ? "Open again" : "Close"}
        </Tool>
        <AppLink
          className="poll_action"
          to={`/${APP_PATHS.SURVEY_INSTANCES}/${surveyInstanceId}/${APP_SUB_PATHS.RESULTS}`}
        >
          <Icon name="far fa-expand" /> Full screen
        </AppLink>
        <ConfirmAction
          ActionComponent={DeleteTool}
          dispatch={dispatch}
          styleName={styleName}
          okText="Delete"
          onAction={(done) => void remove({ surveyInstanceId }).then(() => done(), done)}
        >
          Delete this poll with all its answers? This cannot be undone.
        </ConfirmAction>
      </footer>
    </article>
  );
}

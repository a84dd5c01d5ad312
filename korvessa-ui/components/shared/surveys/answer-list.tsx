/*
 * Lists the written answers to one survey question and lets people vote for them, while those who
 * may edit results can also hide or delete them. The list filters out what the viewer may not see,
 * cuts the rest to a few or to a growing limit, and draws one entry for each that is left. Entries
 * change nothing locally: they call server methods, and the text on screen comes from the survey
 * instance that is passed in. Failed votes and visibility changes end as a warning flash, failed
 * removals go back to the confirmation.
 */
import type { TextEntry } from "korvessa-collections/collections/surveys/helpers/texts";
import { show } from "korvessa-ui/actions/flashes";
import { ConfirmAction } from "korvessa-ui/components/shared/confirm-action";
import type { ActionProps } from "korvessa-ui/components/shared/confirm-action";
import { ResultControlButton } from "korvessa-ui/components/shared/surveys/result-control-button";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useMethod } from "korvessa-ui/hooks/use-method";
import type { AppDispatch } from "korvessa-ui/store-state";
import { whyFailed } from "korvessa-ui/util/why-failed";
import { FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { truncate } from "korvessa-vendor/lodash";
import { useState } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";
import { useDispatch } from "korvessa-vendor/react-redux";

export type ListOptions = Readonly<{
  /** Longer answers are cut off. */
  maxAnswerLength?: number | undefined;
  /**
   * Takes away only the delete button; whoever can edit results may still hide and show answers.
   */
  hideRemoveOption?: boolean | undefined;
  /** The list is always open. */
  disableResultsCollapse?: boolean | undefined;
}>;

type Props = Readonly<{
  surveyInstance: RecordIn<"surveys-instances">;
  questionName: string;
  listOptions?: ListOptions | undefined;
  isPreviewMode?: boolean | undefined;
}>;

/** Of an answer that is about to go, in characters. */
const LONGEST_QUOTE = 200;

/** What a collapsed list shows, and how many more come at a time when it is open. */
const FEW = 3;
/**
 * Serves both as the first limit of an open list and as the step by which it grows.
 */
const PAGE = 20;

/**
 * The shape that ConfirmAction expects of its trigger: it supplies the text and the click handler,
 * and the handler here does not delete by itself.
 */
const RemoveButton = ({ actionText, onClick }: ActionProps) => (
  <ResultControlButton
    iconStyleClass="fa-trash-alt"
    aria-label={actionText}
    title={actionText}
    onClick={onClick}
  />
);

/**
 * The entry gets the rights and the person from the list, so they are worked out once and not for
 * each answer.
 */
type EntryProps = Omit<Props, "isPreviewMode"> &
  Readonly<{ entry: TextEntry; currentPersonId: string | undefined; canEditResults: boolean }>;

function Entry({
  surveyInstance,
  questionName,
  listOptions: { maxAnswerLength, hideRemoveOption = false } = {},
  entry,
  currentPersonId,
  canEditResults,
}: EntryProps) {
  const dispatch = useDispatch<AppDispatch>();
  // The outcome goes to ConfirmAction through done, called without an argument on success and with
  // the error on failure. That is why removal does not use warn as the other two calls do.
  const { call: remove } = useMethod("surveys/surveysAnswer#removeByQuestionAnswer");
  const { call: changeVisibility } = useMethod("surveys/surveysAnswer#changeVisibilityByQuestionAnswer");
  // The vote button is disabled while isLoading is set, as a second press would toggle the vote
  // back, and also for viewers without a person id.
  const { call: toggleUpVote, isLoading } = useMethod("surveys/surveysAnswer#toggleUpVoteByQuestionAnswer");
  const { text, personId, isHidden = false, peopleIdsUpVoted, upVotesCount } = entry;
  // An answer is addressed by its instance, question, author and text, not by an id of its own.
  // The text must therefore be sent in full, even where the entry shows it cut off.
  const written = { surveyInstanceId: surveyInstance._id, questionName, answerText: text, personId };
  const warn = (error: unknown): void => dispatch(show(whyFailed(error), FLASH_WARNING));
  // Without a person id nothing counts as liked.
  const liked = currentPersonId !== undefined && peopleIdsUpVoted.includes(currentPersonId);
  return (
    <li data-cy="result-entry" className={isHidden ? "m-hidden" : undefined}>
      <span className="flexcard_result-entry">
        {maxAnswerLength ? truncate(text, { length: maxAnswerLength }) : text}
      </span>
      <span className="flexcard_result-controls">
        {canEditResults && !hideRemoveOption && (
          <ConfirmAction
            ActionComponent={RemoveButton}
            dispatch={dispatch}
            onAction={(done) => void remove(written).then(() => done(), done)}
          >
            Are you sure you want to delete “{truncate(text, { length: LONGEST_QUOTE })}”?
          </ConfirmAction>
        )}
        {canEditResults && (
          <ResultControlButton
            active={!isHidden}
            iconStyleClass={isHidden ? "fa-eye-slash" : "fa-eye"}
            aria-label="Shown to everybody"
            aria-pressed={!isHidden}
            title={isHidden ? "Show it to everybody" : "Hide it from the others"}
            onClick={() => void changeVisibility({ ...written, isHidden: !isHidden }).catch(warn)}
          />
        )}
        {!surveyInstance.isEvaluation() && (
          <ResultControlButton
            active={liked}
            iconStyleClass="fa-thumbs-up"
            aria-label={`Vote for it: ${upVotesCount}`}
            aria-pressed={liked}
            disabled={isLoading || !currentPersonId}
            content={upVotesCount > 0 && `${upVotesCount} `}
            onClick={() => void toggleUpVote(written).catch(warn)}
          />
        )}
      </span>
    </li>
  );
}

/** What people have written, with what most agree with first. Moderators hide and remove answers here. */
export function AnswerList(props: Props) {
  // In preview mode no button for more or for collapsing is drawn, so the list stays as it starts:
  // three answers and a count of the others, or the first twenty if collapsing is disabled.
  const { surveyInstance, questionName, listOptions = {}, isPreviewMode = false } = props;
  const { disableResultsCollapse = false } = listOptions;
  const { profile } = useCurrentUser();
  // Not every kind of profile has a personId, hence the check before reading it.
  const personId = profile && "personId" in profile ? profile.personId : undefined;
  const [resultsCollapsed, setResultsCollapsed] = useState(!disableResultsCollapse);
  // Collapsing does not reset this: a list opened up to 40 answers shows 40 again when it is
  // reopened.
  const [limit, setLimit] = useState(PAGE);
  const canEditResults = surveyInstance.canEditResults(personId);
  // Hidden answers are dropped before anything is counted, so the number of others never gives
  // them away to people who cannot edit. If only hidden ones exist, such people see the text for
  // no results.
  const all = surveyInstance
    .writtenAnswers(questionName)
    .filter(({ isHidden }) => canEditResults || !isHidden);
  if (all.length === 0)
    return (
      <p className="flexcard_result-none">
        <FormattedMessage id="no.poll.results.yet" defaultMessage="No poll results yet." />
      </p>
    );
  // With 50 answers, the collapsed list shows 3 and "+47 others". Opened, it shows 20 and offers
  // 20 more; after that 40 are shown, 10 are left, and the button offers 10. With three answers or
  // fewer there is neither a count nor a button to expand.
  const answers = all.slice(0, resultsCollapsed ? FEW : limit);
  const others = all.length - answers.length;
  return (
    <ul className="flexcard_result-entries">
      {answers.map((entry) => (
        <Entry
          key={`${entry.personId} ${entry.text}`}
          {...{ surveyInstance, questionName, listOptions, entry, canEditResults }}
          currentPersonId={personId}
        />
      ))}
      {resultsCollapsed && others > 0 && (
        <li className="flexcard_result-other-entries m-count">+{others} others</li>
      )}
      {!isPreviewMode && !resultsCollapsed && others > 0 && (
        <li className="flexcard_result-other-entries">
          <button type="button" onClick={() => setLimit(limit + PAGE)}>
            Show {Math.min(PAGE, others)} more
          </button>
        </li>
      )}
      {!isPreviewMode && !disableResultsCollapse && all.length > FEW && (
        <li className="flexcard_result-other-entries">
          <button type="button" onClick={() => setResultsCollapsed(!resultsCollapsed)}>
            {resultsCollapsed ? (
              <FormattedMessage id="view.all" defaultMessage="View all" />
            ) : (
              <FormattedMessage id="collapse.results" defaultMessage="Collapse results" />
            )}
          </button>
        </li>
      )}
    </ul>
  );
}

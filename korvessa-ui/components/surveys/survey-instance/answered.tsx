/*
 * Draws what stands in place of the voting form: the heading, a line about one's own answer, and
 * the results or a way to reach them. Three things steer it: whether this person has answered,
 * whether they may see results, and whether the view is collapsed. It holds no state; its links
 * and buttons call the goTo functions from the props, and the parent decides what is shown next.
 */
import type Survey from "korvessa-collections/models/survey";
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { SignInLink } from "korvessa-ui/components/signin/sign-in-link";
import { SurveyInstanceQuestionResults } from "korvessa-ui/components/shared/cards/survey-instance-question-results";
import { SurveyHeading, typeNameOf } from "korvessa-ui/components/surveys/survey-instance/heading";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { MouseEvent, ReactNode } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";

type Props = Readonly<{
  survey: Survey;
  surveyInstance: RecordIn<"surveys-instances">;
  personId: string | undefined;
  styleName: StyleName;
  goToVoting: () => void;
  goToEditing: () => void;
  goToResults: () => void;
  /**
   * Replaces the results with a button that leads to them, for those who may see them.
   */
  collapsed: boolean;
  surveyAnswerId: string | undefined;
}>;

type LinkProps = Readonly<{ onClick: () => void; children: ReactNode; "data-cy"?: string }>;

/**
 * Takes onClick out of the props and calls it without the event, so the goTo functions can be
 * passed as they are. The handler stands after the spread props, so that none of them can replace
 * it.
 */
const Link = ({ onClick, ...rest }: LinkProps) => {
  const follow = (event: MouseEvent): void => {
    event.preventDefault();
    onClick();
  };
  return <button type="button" className="survey_link" {...rest} onClick={follow} />;
};

const LIST_OPTIONS = { hideRemoveOption: true, disableResultsCollapse: true } as const;

/** What others have answered, for whom may see it, and the way back to one's own answer. */
export function Answered(props: Props) {
  const { survey, surveyInstance, personId, styleName, collapsed, surveyAnswerId } = props;
  const { goToVoting, goToEditing, goToResults } = props;
  // Needs both: an answer id without a known person does not count as an answer.
  const isAnswered = Boolean(personId && surveyAnswerId);
  // Also asked for visitors who are not signed in, with an undefined id. Results can therefore be
  // open to them, and the sign-in line appears only if they are not.
  const canSeeResults = surveyInstance.canSeeResults(personId);
  const { submissionText, changeAnswerText, answerAgainText } = survey.getSubmissionTexts();
  const questions = survey.getAttributes();
  const isEvaluation = surveyInstance.isEvaluation();
  // Holds for an evaluation whose count is 0 or not set yet. One sentence then takes the place of
  // the questions, so no empty charts are drawn.
  const isUnrated = isEvaluation && !surveyInstance.answersCount;
  // Somebody who has answered a closed poll still reads the submission text, but gets no links to
  // change it. With the right to see results, a collapsed view shows the button and an open one
  // the results. A signed-in person without that right and without an answer gets the heading
  // alone. On a free text poll goToEditing also serves for a first answer, while goToVoting is for
  // answering once more.
  return (
    <>
      <SurveyHeading survey={survey} isAlone={collapsed || !canSeeResults} />
      {isAnswered && (
        <p {...styleName("changeAnswerCTA")}>
          {submissionText}{" "}
          {!surveyInstance.isClosed && (
            <>
              <Link onClick={goToEditing} data-cy="button-change-vote">
                {changeAnswerText}
              </Link>
              {survey.canVoteAgain() && (
                <>
                  {" "}
                  or <Link onClick={goToVoting}>{answerAgainText}</Link>
                </>
              )}
            </>
          )}
        </p>
      )}
      {canSeeResults && collapsed && (
        <Button
          isAppButton
          type="button"
          {...styleName("buttonSeeResults", "m-small", isAnswered && "m-outline")}
          onClick={goToResults}
        >
          {isAnswered ? (
            <FormattedMessage id="see.results" defaultMessage="See Results" />
          ) : (
            survey.callToActionRedirectButtonLabel || (
              <FormattedMessage id="click.here.to.answer" defaultMessage="Click here to answer" />
            )
          )}
        </Button>
      )}
      {canSeeResults && !collapsed && (
        <>
          {survey.isFreeTextPoll() && !isAnswered && !surveyInstance.isClosed && (
            <p {...styleName("changeAnswerCTA")}>
              <Link onClick={goToEditing} data-cy="button-vote-text-entry">
                <FormattedMessage id="enter.your.own.or.vote" defaultMessage="Enter your own or vote" />
              </Link>
            </p>
          )}
          <h4 {...styleName("resultsHeading")}>{typeNameOf(survey)} Results:</h4>
          {isUnrated && <p className="flexcard_result-none">Nobody has rated this session yet.</p>}
          {(isUnrated ? [] : questions).map((question) => (
            <SurveyInstanceQuestionResults
              key={question._id}
              {...{ surveyInstance, question }}
              hideTitle={questions.length === 1}
              listOptions={LIST_OPTIONS}
            />
          ))}
        </>
      )}
      {!canSeeResults && !personId && (
        <p {...styleName("loginState", "m-outline m-small")}>
          <SignInLink>
            <FormattedMessage id="sign.in" defaultMessage="Sign in" />
          </SignInLink>{" "}
          {isEvaluation ? (
            <FormattedMessage id="to.rate.this.session" defaultMessage="to rate this session" />
          ) : (
            <FormattedMessage
              id="to.vote.and.see.the.poll.results"
              defaultMessage="to vote and see the poll results"
            />
          )}
        </p>
      )}
    </>
  );
}

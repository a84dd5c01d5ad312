/*
 * Shows what a survey asks above a button that leads to the form. The heading is told that it
 * stands alone, so it lists the questions itself, or for an evaluation just the name of its type.
 * The button prefers the survey's own label; without one the wording depends on whether a session
 * is rated.
 */
import type Survey from "korvessa-collections/models/survey";
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { SurveyHeading } from "korvessa-ui/components/surveys/survey-instance/heading";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { SURVEY_TYPES } from "korvessa-utilities/constants/surveys";
import { FormattedMessage } from "korvessa-vendor/react-intl";

type Props = Readonly<{ survey: Survey; goToVoting: () => void; styleName: StyleName }>;

/** Asks somebody to answer who has not yet done it. */
export const Invitation = ({ survey, goToVoting, styleName }: Props) => (
  <>
    <SurveyHeading survey={survey} isAlone />
    <Button
      isAppButton
      type="button"
      {...styleName("buttonCTA", "m-small")}
      label={
        survey.callToActionLabel ||
        (survey.type === SURVEY_TYPES.EVALUATION ? (
          <FormattedMessage id="rate.this.session" defaultMessage="Rate this session" />
        ) : (
          <FormattedMessage id="vote.now" defaultMessage="Vote now" />
        ))
      }
      onClick={goToVoting}
      data-cy="button-vote"
    />
  </>
);

/*
 * Shows a button or the form for a new poll, and below it the list of those that exist. One flag
 * chooses between the two and is also passed to the list as disableEdit.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { SurveyForm } from "korvessa-ui/components/surveys/form";
import { PollInstancesList } from "korvessa-ui/components/surveys-instances/list";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { SURVEY_TYPES } from "korvessa-utilities/constants/surveys";
import { useState } from "korvessa-vendor/react";

type Props = Readonly<{
  communityId: string;
  entityId: string;
  entityCollectionName: string;
  styleName: StyleName;
}>;

/** Where somebody looks after the polls of a session, and makes new ones. */
export function ManagedPolls(props: Props) {
  // Saving and giving up both end in cancelCallback, which sets this back to false and so brings
  // the button back.
  const [isAdding, setIsAdding] = useState(false);
  return (
    <div className="managed-polls">
      {isAdding ? (
        <SurveyForm {...props} surveyType={SURVEY_TYPES.POLL} cancelCallback={() => setIsAdding(false)} />
      ) : (
        <button
          type="button"
          {...props.styleName("button", "m-small")}
          onClick={() => setIsAdding(true)}
          data-cy="add-poll"
        >
          <Icon name="far fa-plus" /> Add New Poll
        </button>
      )}
      <PollInstancesList {...props} disableEdit={isAdding} />
    </div>
  );
}

/*
 * Shows the polls of a booth, with a form for a new one above the list. The form and the list
 * receive the same props, which tie the polls to the organisation's profile. One flag links them:
 * while the form is open, both the add button and editing in the list are disabled.
 */
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { SurveyForm } from "korvessa-ui/components/surveys/form";
import { PollInstancesList } from "korvessa-ui/components/surveys-instances/list";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SURVEY_TYPES } from "korvessa-utilities/constants/surveys";
import { useState } from "korvessa-vendor/react";

type Props = Readonly<{
  communityId: string;
  profile: RecordIn<"organizations-profiles">;
  styleName: StyleName;
}>;

/** Where the staff of an organisation looks after the polls of its booth, and makes new ones. */
export function OrganizationPolls({ profile, ...rest }: Props) {
  const { styleName } = rest;
  const [isAdding, setIsAdding] = useState(false);
  // Serves as the form's cancel callback and as the list's edit handler, so a poll is not edited
  // with the form for a new one still open.
  const closeForm = (): void => setIsAdding(false);
  // The owner is the profile, not the organisation. The id and the collection name describe one
  // record together and must be changed together.
  const polls = {
    ...rest,
    entityId: profile._id,
    entityCollectionName: COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES,
  };
  return (
    <section {...styleName("orgsPolls")}>
      <header {...styleName("orgsPolls_header")}>
        <h3>Polls</h3>
        <Button
          {...styleName("button", "m-small")}
          type="button"
          isAppButton
          label="Add New Poll"
          disabled={isAdding}
          onClick={() => setIsAdding(true)}
        />
      </header>
      {isAdding && (
        <div {...styleName("newPollForm")}>
          <SurveyForm {...polls} surveyType={SURVEY_TYPES.POLL} cancelCallback={closeForm} />
        </div>
      )}
      <PollInstancesList {...polls} disableEdit={isAdding} onEditClick={closeForm} />
    </section>
  );
}

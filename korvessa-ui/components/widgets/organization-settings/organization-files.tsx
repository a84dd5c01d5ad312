/*
 * Draws the section in which an organisation's files are managed: a header with an add button, a
 * form for a new file, a help text and the list. One flag, videosOnly, switches the wording, the
 * help text and the entity type handed to the form. The remaining props go through to both the
 * form and the list. The only state kept here is whether the form is open, which the button sets
 * and the form's cancel callback clears.
 */
import { FilesList } from "korvessa-ui/components/files/files-list";
import type { FilesListProps } from "korvessa-ui/components/files/files-list";
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import NewFile from "korvessa-ui/components/widgets/files-list/new-file";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { fileListComposer } from "korvessa-ui/containers/widgets/files-list/helpers";
import type { Community } from "korvessa-ui/contexts/community";
import { FILE_ENTITY_TYPES, FILE_SORT_FIELDS } from "korvessa-utilities/constants/files";
import { useState } from "korvessa-vendor/react";

/** The files of an organisation, with what the reader may do with each. */
export const OrganizationSettingsFilesList = fileListComposer(FilesList);

/**
 * A caller's showDownload reaches the form for a new file, but the list sets the prop after the
 * spread, so there it is on whatever the caller passes.
 */
export type OrganizationFilesProps = Pick<
  FilesListProps,
  | "videosOnly"
  | "nonVideosOnly"
  | "isDragDisabled"
  | "canHighlight"
  | "canEdit"
  | "canToggleDownload"
  | "showDownload"
  | "showDelete"
> &
  Readonly<{
    organization: RecordIn<"organizations">;
    community: Community;
    personId: string | null | undefined;
    styleName: StyleName;
  }>;

/**
 * The counts 6 and 4 are wording only; this component does not count highlighted files itself.
 */
const HELP = {
  videos:
    'Add videos to the "Videos" section. You can highlight 6 of the videos to appear in the video carousel by clicking the star icon. Drag and drop using the = to place them in the sequence you want. Both "Files" tab and carousel will show up on your Organization Details Page.',
  files:
    'Add files to the "Files" section. You can highlight 4 files to appear as highlighted files on main page by clicking the star icon. Drag and drop using the = to place them in the sequence you want. Both "Files" tab and carousel will show up on your Organization Details Page.',
} as const;

/** Lets the staff add, order and mark the videos of their organisation, or its other files. */
export const OrganizationFiles = withElementQueries()(function OrganizationFiles({
  styleName,
  organization,
  ...rest
}: OrganizationFilesProps) {
  // While this is true the button is disabled, so the form cannot be opened twice. Cancelling
  // unmounts the form.
  const [isAdding, setIsAdding] = useState(false);
  // Read from rest instead of being taken out in the parameters, so that the spreads below still
  // hand it on.
  const { videosOnly } = rest;
  // The singular serves the button ("Add New Video") and gets an "s" in the heading ("Manage
  // Videos").
  const noun = videosOnly ? "Video" : "File";
  return (
    <section {...styleName("orgsFiles")}>
      <header {...styleName("orgsFiles_header", "l-row l-mb-20 d-align-items-center")}>
        <h3 className={videosOnly ? "l-mb-0" : undefined}>Manage {noun}s</h3>
        <Button
          {...styleName("button", "m-small")}
          type="button"
          isAppButton
          label={`Add New ${noun}`}
          disabled={isAdding}
          onClick={() => setIsAdding(true)}
        />
      </header>
      {isAdding && (
        <NewFile
          {...rest}
          styleName={styleName}
          collectionName="organization"
          organizationId={organization._id}
          cancelCallback={() => setIsAdding(false)}
          {...(videosOnly && { fileEntityType: FILE_ENTITY_TYPES.VIDEO })}
        />
      )}
      <p {...styleName("orgFiles_info", "app-help-text l-npb")}>{videosOnly ? HELP.videos : HELP.files}</p>
      <OrganizationSettingsFilesList
        {...rest}
        styleName={styleName}
        organization={organization}
        sortByField={FILE_SORT_FIELDS.POSITION}
        showDownload
      />
    </section>
  );
});

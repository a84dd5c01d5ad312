/*
 * Renders the same file list twice for one organisation, first for videos and then for everything
 * else, with a rule between them. Only the video list can toggle downloads.
 */
import { OrganizationFiles } from "korvessa-ui/components/widgets/organization-settings/organization-files";
import type { OrganizationFilesProps } from "korvessa-ui/components/widgets/organization-settings/organization-files";

type Props = Pick<OrganizationFilesProps, "organization" | "community" | "personId" | "styleName">;

/**
 * Spread after the props in both lists, so these settings win over props of the same name.
 */
const LIST = {
  isDragDisabled: false,
  canHighlight: true,
  canEdit: true,
  showDownload: true,
  showDelete: true,
} as const;

/** What an organisation shows: its videos, then its other files. */
export const OrganizationContentAssets = (props: Props) => (
  <>
    <OrganizationFiles {...props} {...LIST} videosOnly canToggleDownload />
    <hr className="l-spacer l-spacer_50" />
    <OrganizationFiles {...props} {...LIST} nonVideosOnly />
  </>
);

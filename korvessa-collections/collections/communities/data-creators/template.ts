import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";

type Owner = Readonly<{ accountId: string; communityId: string }>;

/** Has the default pages of a new community built. */
export function createTemplate(owner: Owner, hasClonedContent: boolean): void {
  createJob({ type: JOB_TYPES.CREATE_TEMPLATE, params: { ...owner, hasClonedContent } });
}

/** Has the default pages brought to another theme. */
export function updateTemplate(
  params: Owner & Readonly<{ theme: string | undefined; prevTheme: string | undefined }>,
): void {
  createJob({ type: JOB_TYPES.CREATE_TEMPLATE, params });
}

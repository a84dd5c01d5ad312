import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import type { MouseEvent } from "korvessa-vendor/react";

type Props = Readonly<{
  lastSearchQuery: string;
  buildHandleAddNew: (text: string) => (event: MouseEvent) => void;
}>;

/** What a select shows that has found nothing: the offer to make a new entry of the text. */
export const SelectNotFoundWizard = ({ lastSearchQuery, buildHandleAddNew }: Props) => (
  <div style={{ color: "var(--ink)" }} onClick={buildHandleAddNew(lastSearchQuery)}>
    <strong>No matches found.</strong>
    <br />
    <a className="button button--secondary button--small" {...BUTTON_ROLE}>
      Click here to create &quot;{lastSearchQuery}&quot;
    </a>
  </div>
);

/*
 * Draws an `EmptyState` with one of two texts, depending on whether a search found nothing or
 * there are no discussions yet.
 */
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { useIntl } from "korvessa-vendor/react-intl";

type Props = Readonly<{ isSearching: boolean; className?: string; styleName?: StyleName | undefined }>;

/** Stands in the place of the discussions where there are none, or none with the words of a search. */
export function NoTopics({ isSearching, className, styleName }: Props) {
  // Called before the branch, since React needs the same hooks in every draw.
  const { formatMessage } = useIntl();
  // Leaves out a prop that is undefined or empty, so `EmptyState` receives the key only when there
  // is a value.
  const frame = { ...(className && { className }), ...(styleName && { styleName }) };
  if (isSearching)
    return <EmptyState {...frame} icon="fal fa-search" title="Nothing found" text="Try other words." />;
  return (
    <EmptyState
      {...frame}
      icon="fal fa-comments"
      title={formatMessage({ id: "no.discussions.yet", defaultMessage: "No Discussions Yet" })}
      text={formatMessage({
        id: "why.not.start.a.conversation",
        defaultMessage: "Why not start a conversation?",
      })}
    />
  );
}

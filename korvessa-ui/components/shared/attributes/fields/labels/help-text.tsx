/*
 * Builds a sentence with a link from the present page to the settings of one attribute. It draws
 * nothing without an attribute or a router.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { getFirstPart } from "korvessa-ui/composers/with-app-router/helpers";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { memo } from "korvessa-vendor/react";

type Props = Readonly<{ attributeId?: string | undefined }>;

/** Tells administrators where the labels of an attribute are kept. */
export const LabelsHelpText = memo(function LabelsHelpText({ attributeId }: Props) {
  // The hook has to run before the early return, so that each render calls the same hooks.
  const appRouter = useAppRouter();
  if (!attributeId || !appRouter) return null;
  // The address keeps this first part of the path and drops the query.
  const list = getFirstPart(appRouter.getPathname()) ?? "";
  const address = appRouter.url(
    (at) => at.reset(list, { keepQuery: false }).move("attributes").move({ attributeId }).value,
  );
  return (
    <>
      To edit the list of available responses, visit the <AppLink to={address}>profile question page</AppLink>
      .
    </>
  );
});

export default LabelsHelpText;

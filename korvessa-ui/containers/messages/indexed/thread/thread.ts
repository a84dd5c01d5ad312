import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import messageById from "korvessa-ui/containers/helpers/messages/by-id";
import { adds, compose } from "korvessa-ui/util/compose/composer";

/** Brings the thread that is open, and how deep members can reply in it. */
export const threadData = compose(
  currentPersonAware(),
  communityAware(),
  messageById(),
  adds("withForum", ({ message }: Readonly<{ message?: RecordIn<"messages"> | undefined }>) => {
    const forum = message?.forum();
    return { forum, maxLevel: forum?.maxLevel };
  }),
);

export default threadData;

/*
 * Explains why a page has nothing to show and offers a way on to the matching list. The subject
 * picks the icon, text, target and label from one table, and its key also appears in the title.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { getUrl } from "korvessa-utilities/constants/system-pages";

/**
 * The keys are words the reader sees: "session" gives "This session is not there". Being constant,
 * the table keeps each list as a literal type for getUrl.
 */
const SUBJECTS = {
  session: {
    icon: "fal fa-calendar",
    text: "It was taken out of the programme, or it is for others.",
    list: "MEETINGS",
    link: "See the agenda",
  },
  person: {
    icon: "fal fa-user",
    text: "They no longer take part, or they are not shown to everybody.",
    list: "ATTENDEES",
    link: "See who takes part",
  },
  organization: {
    icon: "fal fa-building",
    text: "It no longer takes part, or it is not shown to everybody.",
    list: "ORGANIZATIONS",
    link: "See all organizations",
  },
  message: {
    icon: "fal fa-bell",
    text: "It was removed, or it was sent to somebody else.",
    list: "NOTIFICATIONS",
    link: "See your notifications",
  },
} as const;

/**
 * Derived from the table, so a new entry there is accepted here without further changes.
 */
type Props = Readonly<{ subject: keyof typeof SUBJECTS; styleName: StyleName }>;

/** Stands on the page of somebody or something that was removed, or that its reader may not see. */
export function NotThere({ subject, styleName }: Props) {
  const { icon, text, list, link } = SUBJECTS[subject];
  return (
    <EmptyState icon={icon} title={`This ${subject} is not there`} text={text}>
      <AppLink {...styleName("button")} to={getUrl(list)}>
        {link}
      </AppLink>
    </EmptyState>
  );
}

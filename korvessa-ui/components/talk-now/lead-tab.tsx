/*
 * Draws the caller's card and, below it, the notes of the booth's staff. Both depend on the same
 * call record, which yields the caller's profile and is handed on to the notes. The component is
 * exported plain by name and wrapped in `withElementQueries` as the default.
 */
import { Person } from "korvessa-ui/components/person/person";
import { LeadNotesInline } from "korvessa-ui/components/shared/notes/lead-inline";
import type { Call } from "korvessa-ui/components/talk-now/hooks";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import { PEOPLE_GALLERY_ITEM_SIZES, PEOPLE_GALLERY_PHOTO_SIZES } from "korvessa-utilities/constants/widgets";

type Props = Readonly<{ styleName: StyleName; talkNowMeeting: Call }>;

/** Who has called, and what the booth's staff writes down about them. */
export function TalkNowMeetingLeadTab({ styleName, talkNowMeeting }: Props) {
  // Without a profile only the card is left out; the notes are drawn all the same, since they need
  // just the call.
  const caller = talkNowMeeting.getCallerProfile();
  return (
    <>
      {caller && (
        <div {...styleName("leadPerson")}>
          <Person
            styleName={styleName}
            className="m-left"
            profile={caller}
            photoUrl={caller.photoUrl()}
            enableRibbons={false}
            linkTarget="_blank"
            itemSize={PEOPLE_GALLERY_ITEM_SIZES.XSMALL}
            photoSize={PEOPLE_GALLERY_PHOTO_SIZES.XSMALL}
          />
        </div>
      )}
      <p {...styleName("noteTabHeader", "l-pb-0")}>Lead Notes:</p>
      <LeadNotesInline styleName={styleName} talkNowMeeting={talkNowMeeting} />
    </>
  );
}

export default withElementQueries()(TalkNowMeetingLeadTab);

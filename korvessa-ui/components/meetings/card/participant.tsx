import { Person } from "korvessa-ui/components/person/person";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { PEOPLE_GALLERY_ITEM_SIZES, PEOPLE_GALLERY_PHOTO_SIZES } from "korvessa-utilities/constants/widgets";
import type { ComponentProps } from "korvessa-vendor/react";

export type ParticipantsProps<Participant> = Readonly<{
  meetingId?: string | undefined;
  participants?: readonly Participant[] | undefined;
  styleName?: StyleName | undefined;
  /** Stands between two people. */
  separator?: string | undefined;
  isCard?: boolean | undefined;
  isAppOrPreview: boolean;
}>;

type Props = Omit<
  ComponentProps<typeof Person>,
  "className" | "photoSize" | "itemSize" | "enableLink" | "enableRibbons"
>;

/** Somebody who takes part in a meeting, as its card shows them: small, and without a link of their own. */
export const Participant = (props: Props) => (
  <Person
    {...props}
    className="m-xsmall"
    photoSize={PEOPLE_GALLERY_PHOTO_SIZES.XSMALL}
    itemSize={PEOPLE_GALLERY_ITEM_SIZES.XSMALL}
    enableLink={false}
    enableRibbons={false}
  />
);

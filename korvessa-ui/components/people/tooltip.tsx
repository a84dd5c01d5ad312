/*
 * Draws a small portrait that links to a person's details and names them in a tooltip. The same
 * text is the label of the link, so the name does not depend on the tooltip.
 */
import { Portrait } from "korvessa-ui/components/person/portrait";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { Suspense } from "korvessa-vendor/react";

/**
 * Loaded by a dynamic import, apart from the code of this component, hence the Suspense below.
 */
const KitTooltip = lazyPart(() => import("korvessa-ui/components/shared/kit/tooltip"));

type Text = string | null | undefined;

type Props = Readonly<{
  firstName?: Text;
  lastName?: Text;
  companyName?: Text;
  personId: string;
  photoUrl?: string | undefined;
  className?: string | undefined;
}>;

/** Somebody's picture, which tells who it is and leads to them. */
export function TooltipAvatar({ firstName, lastName, companyName, personId, photoUrl, className }: Props) {
  // Absent parts take their separators with them: "Ada" with the company "Poets" gives "Ada,
  // Poets", and without it just "Ada".
  const name = `${firstName ?? ""}${lastName ? ` ${lastName}` : ""}${companyName ? `, ${companyName}` : ""}`;
  // Used twice, as the fallback and inside the tooltip, so picture and link already work while the
  // tooltip loads.
  const avatar = (
    <AppLink to={getUrl("ATTENDEE_DETAILS", { personId })} className={className} aria-label={name}>
      <Portrait className="avatar" person={{ firstName, lastName }} photoUrl={photoUrl} />
    </AppLink>
  );
  return (
    <Suspense fallback={avatar}>
      <KitTooltip title={name}>{avatar}</KitTooltip>
    </Suspense>
  );
}

export default TooltipAvatar;

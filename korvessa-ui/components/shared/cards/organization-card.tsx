/*
 * Draws the inside of a list card for one organisation. The place and the labels are read through
 * useTracker, the name and the description straight from the item. Labels and description appear
 * only if the list's setting says yes for this profile, and a part with nothing to show leaves no
 * element behind.
 */
import { OrganizationLogo } from "korvessa-ui/components/organization/organization-logo";
import type { CardBodyProps } from "korvessa-ui/components/shared/cards/card";
import { Icon } from "korvessa-ui/components/shared/icon";
import { Label } from "korvessa-ui/components/shared/labels/label";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { stripHtml } from "korvessa-utilities/common/html-text";

type Profile = RecordIn<"organizations-profiles">;

type Props = CardBodyProps<Profile> &
  Readonly<{
    /** Lists say for each organisation how much its card tells. */
    shouldShowDescription?: ((profile: Profile) => boolean) | boolean | undefined;
    shouldShowTags?: ((profile: Profile) => boolean) | boolean | undefined;
  }>;

/**
 * A function is asked for each profile, a flag holds for the whole list, and a missing setting
 * means no.
 */
const asks = (question: Props["shouldShowTags"], profile: Profile): boolean =>
  typeof question === "function" ? question(profile) : Boolean(question);

/** An organisation in a list: logo, name and booth; where the list wants it, what it does and its labels. */
export function OrganizationCard({ item, shouldShowDescription, shouldShowTags }: Props) {
  const place = useTracker(() => item.locationName(), [item]);
  // The setting is a dependency because a new one may answer differently for the same item. When
  // the answer is no, getLabels is not called.
  const labels = useTracker(
    () => (asks(shouldShowTags, item) ? item.getLabels() : []),
    [item, shouldShowTags],
  );
  const { name = "" } = item;
  // Trimming comes after the markup is gone, so a description of which only blanks remain turns
  // empty and its paragraph is left out.
  const description = asks(shouldShowDescription, item) && stripHtml(item.description).trim();
  return (
    <>
      <OrganizationLogo className="flexcard_logo" profile={item} loading="lazy" />
      <div className="flexcard_body">
        <h3 className="flexcard_title">{name}</h3>
        {place && (
          <p className="flexcard_place">
            <span>
              <Icon name="fal fa-map-marker-alt" /> {place}
            </span>
          </p>
        )}
        {description && <p className="flexcard_description">{description}</p>}
        {labels.length > 0 && (
          <div className="flexcard_labels">
            {labels.map(({ _id, name: text, color }) => (
              <Label key={_id} className="chip" name={text} color={color} />
            ))}
          </div>
        )}
      </div>
    </>
  );
}

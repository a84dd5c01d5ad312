/*
 * Shows a rating as a row of disabled stars inside the common display block, with settings from
 * the attribute and defaults where it has none. The star control is loaded on demand. Screen
 * readers get a sentence in place of the stars.
 */
import { DisplayBlock } from "korvessa-ui/components/shared/attributes/components/display";
import type { DisplayProps } from "korvessa-ui/components/shared/attributes/components/display";
import { Icon } from "korvessa-ui/components/shared/icon";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { Suspense } from "korvessa-vendor/react";

const Rate = lazyPart(() => import("korvessa-ui/components/shared/kit/rate"));

/** Stars, of which none can be given here. */
export const Rating = ({ value, attribute, ...rest }: DisplayProps) => {
  // The defaults also serve when there is no attribute at all.
  const { ratingCount = 5, ratingAllowHalfValue = false, ratingIconType, ratingIconSize } = attribute ?? {};
  // Only real numbers count: 3 is read out as "3 of 5", while the text "3" gives 0 stars.
  const given = typeof value === "number" ? value : 0;
  return (
    <DisplayBlock {...rest} kind="widget-attribute_number">
      <Suspense>
        <span role="img" aria-label={`${given} of ${ratingCount}`} />
        <span aria-hidden="true">
          <Rate
            disabled
            value={given}
            count={ratingCount}
            allowHalf={ratingAllowHalfValue}
            character={<Icon name={`fas ${ratingIconType ?? "fa-star"} ${ratingIconSize ?? ""}`} />}
          />
        </span>
      </Suspense>
    </DisplayBlock>
  );
};

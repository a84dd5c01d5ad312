import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { chipColors } from "korvessa-utilities/common/color";
import { firstOf } from "korvessa-utilities/common/string";
import buildSearchQuery from "korvessa-utilities/common/url/search-param-builder";
import { ATTRIBUTE_TYPE_LABELS_FIELD } from "korvessa-utilities/constants/attribute-types";
import { COMPARATOR_OPERATOR } from "korvessa-utilities/constants/list-filter";
import { clsx } from "korvessa-vendor/clsx";
import type { CSSProperties, MouseEvent } from "korvessa-vendor/react";

const LONGEST = 40;
const LONGEST_ON_PHONES = 30;

type Text = string | null | undefined;

type Props = Readonly<{
  name: string;
  color?: Text;
  /** The whole chip has the label's colour, not only its text and border. */
  filled?: boolean | null | undefined;
  /** Shortens long names. */
  truncate?: boolean | undefined;
  isMobile?: boolean | undefined;
  /** A lock tells that not everybody gets what carries the label. */
  hasRestrictions?: boolean | null | undefined;
  /** Leads to the list of all that carry the label. */
  linkToSearch?: boolean | undefined;
  /** The path of that list. */
  linkToSearchBaseUrl?: string | undefined;
  labelId?: string | undefined;
  /** The label set's key or id. */
  fieldKey?: Text;
  onClick?: ((event: MouseEvent) => void) | undefined;
  className?: string | undefined;
}>;

const shorten = (name: string, limit: number): string =>
  name.length > limit ? `${firstOf(name, limit)}...` : name;

function coloursOf(color: Text, filled: Props["filled"]): CSSProperties | undefined {
  if (!color) return undefined;
  if (!filled) {
    // With the page's own text colour in it, every colour can be read on light and on dark pages.
    const shade = `color-mix(in srgb, ${color} 55%, var(--ink))`;
    return { borderColor: shade, color: shade };
  }
  const { ground, text } = chipColors(color);
  return { backgroundColor: ground, borderColor: ground, color: text };
}

function searchFor(labelId: string | undefined, fieldKey: Text): string {
  const condition = { field: ATTRIBUTE_TYPE_LABELS_FIELD, comparator: COMPARATOR_OPERATOR.EQUALS };
  return buildSearchQuery({ searchBy: [{ ...condition, value: labelId, fieldKey: fieldKey ?? undefined }] });
}

/** A label as a chip in its colour. */
export function Label({
  name,
  color,
  filled,
  truncate = true,
  isMobile = false,
  hasRestrictions,
  linkToSearch = false,
  linkToSearchBaseUrl = "",
  labelId,
  fieldKey,
  onClick,
  className,
}: Props) {
  const chip = {
    className: clsx(className, filled && "m-filled"),
    style: coloursOf(color, filled),
    children: truncate ? shorten(name, isMobile ? LONGEST_ON_PHONES : LONGEST) : name,
  };
  return (
    <>
      {linkToSearch ? (
        <AppLink {...chip} to={`${linkToSearchBaseUrl}#/?${searchFor(labelId, fieldKey)}`} />
      ) : (
        <span {...chip} onClick={onClick} />
      )}
      {hasRestrictions && <Icon name="far fa-lock" style={{ marginLeft: 5, fontSize: 9 }} />}
    </>
  );
}

export default Label;

/*
 * Draws one Attribute for each filled entry of a record. The entries are first filtered for
 * content and for the page they stand on. Each one left is then spread over the props shared by
 * all, so an entry's own value wins over one that the caller passed.
 */
import { Attribute } from "korvessa-ui/components/attribute/attribute";
import type { AttributesData } from "korvessa-ui/containers/attributes-group/helpers";
import { filterFilledAttributes } from "korvessa-ui/containers/attributes-group/helpers";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import type { ComponentProps } from "korvessa-vendor/react";

/**
 * Whatever Attribute takes may be passed as well and goes to each entry drawn. The page serves the
 * filter alone and is not handed on.
 */
type Props = Partial<AttributesData> &
  ComponentProps<typeof Attribute> &
  Readonly<{ page?: Readonly<{ systemPageType?: SystemPageType | null | undefined }> | null | undefined }>;

/** A meeting's page has its description elsewhere. */
const isElsewhere = (name: string | undefined, page: Props["page"]): boolean =>
  page?.systemPageType === TYPES.MEETING_DETAILS && name === "description";

/** All that a record holds in the fields that its community has added. */
export const AttributesGroup = ({ attributesData = [], page, ...rest }: Props) =>
  attributesData
    .filter((entry) => filterFilledAttributes(entry) && !isElsewhere(entry.attribute?.name, page))
    .map((entry, position) => (
      <Attribute
        {...rest}
        {...entry}
        key={entry.attribute?._id ?? position}
        displayTitle={!entry.attribute?.hideTitleFromAppForms}
      />
    ));

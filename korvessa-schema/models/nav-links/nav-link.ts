/*
 * Describes one menu entry, its look, its target and its place in a tree. `parent` and `children`
 * are two sides of one association, with the children's ids kept in `childrenIds`, so code that
 * moves a link has to think of both. A link must belong to a widget configuration, while its
 * images and its parent are optional. The conditions for showing it are stored as separate flags,
 * and it is up to the reader of the record to combine them.
 */
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { flag, text } from "korvessa-schema/types/optional";
import orderable from "korvessa-schema/types/orderable";
import route from "korvessa-schema/types/route";
import timestamps from "korvessa-schema/types/timestamps";
import { hasMany, hasOne } from "korvessa-schema/utils/associations";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import { valuesOf } from "korvessa-utilities/constants/table";

/** An entry of the menu that a navigation widget shows. */
const navLinkSchema = schema(
  {
    name: { ...text, max: 100 },
    icon: text,
    /** Holds other links and leads nowhere itself. */
    isParent: flag,
    showOnMobile: { ...flag, defaultValue: true },
    showOnDesktop: { ...flag, defaultValue: true },
    systemPageType: { ...text, allowedValues: valuesOf(TYPES) },
    complement: text,
    hiddenWhenLoggedOut: flag,
    hiddenWhenOffline: flag,
    hideFromOrganizationStaff: flag,
    showOnlyForOrganizationStaff: flag,
    showOnlyForSuperStaff: flag,
    showOnlyInCordova: flag,
    openInNewTab: flag,
    route: { type: route, optional: true },
    backgroundColor: text,
    singleSite: flag,
    /** Names and e-mail addresses are encrypted before they become a part of the link's address. */
    shouldEncrypt: flag,
  },
  "everyone",
)
  .extend(hasOne("parent", { optional: true }))
  .extend(hasMany("children", { optional: true, idField: "childrenIds", inverse: "parent" }))
  .extend(hasOne("widgetConfig"))
  .extend(hasOne("backgroundImage", { optional: true }))
  .extend(hasOne("image", { optional: true }))
  .extend(orderable)
  .extend(communityOwned())
  .extend(timestamps);

/**
 * Both device switches default to true, so a new link is meant for mobile and desktop until one is
 * turned off.
 */
export type NavLink = DocumentOf<typeof navLinkSchema>;

export default navLinkSchema;

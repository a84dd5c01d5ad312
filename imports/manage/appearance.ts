import { createReadStream, statSync } from "node:fs";
import { basename } from "node:path";
import { keepUpload } from "korvessa-api/api/files/keep-upload";
import { resetContentLayoutByCommunity } from "korvessa-collections/collections/communication/helpers";
import type Community from "korvessa-collections/models/communities/community";
import {
  hasHomePage,
  openWithBanner,
  renameBanner,
} from "korvessa-collections/templates/defaults/home-banner";
import { HOME_BUTTONS } from "korvessa-collections/templates/defaults/pages/home";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { STYLE_SETTINGS } from "korvessa-utilities/constants/style-settings";
import type { Upload } from "korvessa-utilities/lib/files/upload-path";
import { uniq } from "korvessa-vendor/lodash";
import mime from "korvessa-vendor/mime";

/** White words, which can be read on the faded picture as well as without one. */
const BANNER = {
  widgetWidth: "100%",
  minHeight: "360px",
  paddingTop: "72px",
  paddingBottom: "72px",
  backgroundColor: "#18242e",
  headingFontColor: "#fff",
  subheadingFontColor: "#fff",
};

const PER_ROW = 2;

const NO_HOME_PAGE = "The event has no home page yet: a running server makes it within seconds.";

/** As in a file of the event's own: the uploads of members name the one who sent them. */
export const SENDER = "operator";

/** Fails before anything is changed when there is no such picture. */
function requirePicture(file: string): string {
  if (statSync(file).size === 0) throw new Error(`"${file}" is empty`);
  const mimetype = mime.getType(file) ?? "";
  if (!mimetype.startsWith("image/"))
    throw new Error(`"${file}" is no picture: name a PNG, JPEG, WebP or SVG file`);
  return mimetype;
}

const MEGABYTE = 1_000_000;

async function keepPicture(file: string): Promise<Upload> {
  const picture = await keepUpload({
    content: createReadStream(file),
    userId: SENDER,
    filename: basename(file),
    mimetype: requirePicture(file),
  });
  if (picture.size > MEGABYTE)
    console.log(
      `"${picture.filename}" has ${(picture.size / MEGABYTE).toFixed(1)} MB, and each phone loads all of it, in a full hall too. A JPEG 2000 pixels wide has less than 1 MB, and is enough.`,
    );
  return picture;
}

async function setLogo({ _id: communityId }: Community, file: string): Promise<void> {
  const logoImageId = getCollection(COLLECTIONS_NAMES.IMAGES).insert({
    ...(await keepPicture(file)),
    communityId,
  });
  getCollection(COLLECTIONS_NAMES.COMMUNITIES).update(communityId, { $set: { logoImageId } });
}

async function setBanner(event: Community, file: string | true): Promise<void> {
  const picture = file === true ? undefined : await keepPicture(file);
  if (!openWithBanner(event, { styles: BANNER, picture, isFaded: true })) throw new Error(NO_HOME_PAGE);
}

/** Has the home page say what the event is now. Answers whether it does so anew, and says where others have written its words. */
export function followEvent(event: Community, former: Community): boolean {
  const { hasChanged, own } = renameBanner(event, former);
  if (own.length > 0)
    console.log(
      `The home page goes on saying ${own.map((text) => `“${text}”`).join(" and ")}, which is not what the command has written: "update-event ${event.slug} --banner" writes it anew.`,
    );
  return hasChanged;
}

/** Changes what the event's own colours say, and leaves the others. */
function setColor({ _id: communityId }: Community, color: string): void {
  const settings = getCollection(COLLECTIONS_NAMES.STYLE_SETTINGS);
  const own = { communityId, type: STYLE_SETTINGS.GLOBAL };
  atomic(() => {
    const globalStyleSettingId = settings.findOne(own)?._id ?? settings.insert(own);
    settings.update({ _id: globalStyleSettingId, communityId }, { $set: { "theme.colors.primary": color } });
    // Whoever copies the event takes over the style that it names.
    getCollection(COLLECTIONS_NAMES.COMMUNITIES).update(communityId, { $set: { globalStyleSettingId } });
    resetContentLayoutByCommunity(communityId);
  });
}

/** Shows links in the menus and buttons of all pages, or takes them out, by the names that stand there. */
function showLinks({ _id: communityId }: Community, names: readonly string[], isShown: boolean): void {
  const links = getCollection(COLLECTIONS_NAMES.NAV_LINKS);
  for (const name of names) {
    const $set = { showOnMobile: isShown, showOnDesktop: isShown };
    if (links.update({ communityId, name }, { $set }, { multi: true }) === 0)
      throw new Error(`No menu has a link "${name}"`);
  }
}

/** On the home page buttons stand side by side, in twos as far as there are any. */
function fillHomeRows({ _id: communityId }: Community): void {
  const buttons = { communityId, widgetName: HOME_BUTTONS };
  const widgetConfigId = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).findOne(buttons)?._id;
  if (!widgetConfigId) return;
  const links = getCollection(COLLECTIONS_NAMES.NAV_LINKS);
  const all = links.find({ communityId, widgetConfigId }, { sort: { position: 1 } }).fetch();
  const rows = all.filter(({ isParent }) => isParent);
  const shown = rows.flatMap((row) => all.filter((link) => link.parentId === row._id && link.showOnMobile));
  atomic(() => {
    for (const [index, { _id }] of shown.entries()) {
      const parentId = rows[Math.floor(index / PER_ROW)]?._id;
      const $set = { parentId, position: index % PER_ROW };
      if (parentId) links.update({ _id, communityId }, { $set }, { skipMove: true });
    }
  });
}

export type Appearance = Readonly<{
  logo?: string;
  banner?: string | true;
  color?: string;
  show?: readonly string[];
  hide?: readonly string[];
}>;

/** Fails before anything is changed when some of it cannot be done. */
export function requireAppearance(
  { _id: communityId }: Community,
  { logo, banner, show = [], hide = [] }: Appearance,
): void {
  for (const file of [logo, banner]) if (typeof file === "string") requirePicture(file);
  const links = getCollection(COLLECTIONS_NAMES.NAV_LINKS);
  for (const name of [...show, ...hide])
    if (!links.findOne({ communityId, name })) {
      const names = links.find({ communityId, isParent: { $ne: true } }).map((link) => link.name);
      throw new Error(`No menu has a link "${name}", only: ${uniq(names).filter(Boolean).join(", ")}`);
    }
  if (banner !== undefined && !hasHomePage(communityId)) throw new Error(NO_HOME_PAGE);
}

/** Answers what has changed. */
export async function changeAppearance(
  event: Community,
  { logo, banner, color, show = [], hide = [] }: Appearance,
): Promise<readonly string[]> {
  for (const file of [logo, banner]) if (typeof file === "string") requirePicture(file);
  showLinks(event, show, true);
  showLinks(event, hide, false);
  if (show.length + hide.length > 0) fillHomeRows(event);
  if (color !== undefined) setColor(event, color);
  if (logo !== undefined) await setLogo(event, logo);
  if (banner !== undefined) await setBanner(event, banner);
  const links = show.length + hide.length > 0 || undefined;
  return Object.entries({ links, color, logo, banner }).flatMap(([name, given]) =>
    given === undefined ? [] : [name],
  );
}

/*
 * Turns the event's stored theme into the CSS variables of the style sheet. useEventColours reads
 * the theme within a tracker and fills gaps from USUAL; toStyle then derives the text colours and
 * the raised surface from those three colours.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { getContrast, isLight } from "korvessa-utilities/common/color";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { STYLE_SETTINGS } from "korvessa-utilities/constants/style-settings";

const USUAL = { primary: "#1d4f73", backgroundColor: "#f5f6f8", fontColor: "#1c2530" };

const INK = { darkColor: "#1c2530", lightColor: "#ffffff" };

type Colours = Readonly<typeof USUAL>;

/** The colours as the style sheet names them. A text that could not be read on its ground gets another colour. */
export function toStyle({ primary, backgroundColor, fontColor }: Colours): Readonly<Record<string, string>> {
  const isBright = isLight(backgroundColor);
  // A font colour is replaced when isLight answers the same for it and for the ground. #eeeeee on
  // #ffffff is light on light, so the ink becomes #1c2530; #224433 on #f6f4ef differs and stays.
  return {
    "--primary": primary,
    "--on-primary": getContrast(primary, INK),
    "--ground": backgroundColor,
    "--ink": isLight(fontColor) === isBright ? getContrast(backgroundColor, INK) : fontColor,
    "--raised": `color-mix(in srgb, #fff ${isBright ? 80 : 9}%, ${backgroundColor})`,
  };
}

/** The event's own colours. */
export function useEventColours(): ReturnType<typeof toStyle> {
  const communityId = useCommunity()?._id;
  return useTracker(() => {
    const selector = { communityId, type: STYLE_SETTINGS.GLOBAL };
    // Without a community id the lookup is skipped; the id is a dependency of the tracker, so its
    // arrival starts a new run.
    const style = communityId && getCollection(COLLECTIONS_NAMES.STYLE_SETTINGS).findOne(selector);
    const given = memberOf(memberOf(style, "theme"), "colors");
    // Each colour falls back by itself: a theme that names only primary keeps it and gets the
    // usual ground and font.
    const colourOf = (name: keyof Colours): string => textOf(given, name) ?? USUAL[name];
    return toStyle({
      primary: colourOf("primary"),
      backgroundColor: colourOf("backgroundColor"),
      fontColor: colourOf("fontColor"),
    });
  }, [communityId]);
}

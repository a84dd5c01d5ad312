/*
 * Shows one attribute of a record inside a section, with a title, a list URL and button display
 * worked out from the attribute and the widget's settings. `AttributeSection` gathers these and
 * leaves the drawing to `AttributeComponents`. Hidden attributes, and those for signed-in users
 * when nobody is logged in, give nothing at all. The exported component adds wrappers for element
 * queries and the current person.
 */
import AttributeComponents from "korvessa-ui/components/shared/attributes/attribute-components";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import type { AttributeEntry, ShownAttribute } from "korvessa-ui/containers/attribute/helpers";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { useDeviceData } from "korvessa-ui/hooks/use-device-data";
import { compose } from "korvessa-ui/util/compose/composer";
import { memberOf } from "korvessa-utilities/common/operation";
import { ATTRIBUTE_TYPE_RATING } from "korvessa-utilities/constants/attribute-types";
import { isEmpty } from "korvessa-vendor/lodash";
import type { ElementType } from "korvessa-vendor/react";

export type AttributeProps = AttributeEntry &
  Readonly<{
    styleName?: StyleName | undefined;
    /** The settings of the widget: `displayTitle`, and `displayAsButton` for links. */
    widgetConfig?: object | undefined;
    /**
     * When given, this wins over the widget's setting, even as false; only undefined falls back to
     * it.
     */
    displayTitle?: boolean | undefined;
    meeting?: Readonly<{ enabledForZEMLO?: boolean | undefined }> | undefined;
    shouldEmbedVideo?: boolean | undefined;
    tagName?: ElementType | undefined;
    isLoggedIn: boolean;
  }>;

const isSet = (config: object, name: string): boolean => Boolean(memberOf(config, name));

/** An empty text or list needs no title; a zero does, and so do stars that nobody has given yet. */
const isWorthATitle = (value: unknown, attribute: ShownAttribute | undefined): boolean =>
  typeof value === "number" ||
  value instanceof Date ||
  (typeof value !== "boolean" && !isEmpty(value)) ||
  attribute?.type === ATTRIBUTE_TYPE_RATING;

/** Where the list lies to whose details this page belongs. */
function useListUrl(attribute: ShownAttribute | undefined, isDeeper: boolean): string | undefined {
  // The hook runs before the early return, so it is called at each render. Without a router, or
  // for an attribute that is no label, there is no URL.
  const appRouter = useAppRouter();
  if (!appRouter || !attribute?.isLabel()) return undefined;
  return appRouter.url((at) => {
    // The query of the current page is dropped. The list is one step up from the page, or two when
    // `isDeeper` is set.
    const list = at.reset(appRouter.getPathname(), { keepQuery: false }).moveUp();
    return (isDeeper ? list.moveUp() : list).value;
  });
}

/**
 * `widgetConfig` has to stand before `displayTitle`, whose default reads it.
 */
function AttributeSection({
  attribute,
  attributeOwner,
  attributeValue,
  styleName = styleNameDefault,
  widgetConfig = {},
  displayTitle = isSet(widgetConfig, "displayTitle"),
  meeting,
  shouldEmbedVideo,
  tagName: TagName = "section",
  isLoggedIn,
}: AttributeProps) {
  const { isMobile } = useDeviceData();
  // Both hooks must stay above the return of null below, because React needs the same hooks in the
  // same order at each render.
  const baseUrl = useListUrl(attribute, Boolean(meeting?.enabledForZEMLO));
  // A missing attribute is not caught here: it still gives the section and its container, only
  // empty.
  if (attribute?.hideFromAppForms || (attribute?.displaySignedInUsers && !isLoggedIn)) return null;
  return (
    <TagName {...styleName("section")}>
      <div {...styleName("container")}>
        {attribute && (
          <AttributeComponents
            {...{ attribute, attributeOwner, attributeValue, styleName, baseUrl, isMobile, shouldEmbedVideo }}
            displayTitle={Boolean(displayTitle) && isWorthATitle(attributeValue, attribute)}
            displayAsButton={Boolean(
              isSet(widgetConfig, "widgetDisplayAsButton") ||
              isSet(widgetConfig, "displayAsButton") ||
              attribute.displayAsButton,
            )}
          />
        )}
      </div>
    </TagName>
  );
}

/** A field that the community has added, as a part of the page of the record that holds it. */
export const Attribute = compose(
  withElementQueries({ rebuildPerInstance: true }),
  currentPersonAware(),
)(AttributeSection);

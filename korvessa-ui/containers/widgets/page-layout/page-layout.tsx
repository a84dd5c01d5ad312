/*
 * Makes the containers of the page layouts with one function, `layout`, to which each layout says
 * which shared sections it has. A container draws the header, the page's own content, the footer
 * inside the content's wrap and the sticky footer after it. `pageLayouts` calls `layout` once for
 * each type when the module loads. The calls must not move into a render, where each would give
 * React a new component type and mount the page afresh.
 */
import PageLayoutView from "korvessa-ui/components/widgets/page-layout/page-layout";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import type { StyledWidgetProps } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { GroupColumns } from "korvessa-ui/containers/widgets/group-columns/group-columns";
import { GroupWrap } from "korvessa-ui/containers/widgets/group-wrap";
import { LayoutHeader } from "korvessa-ui/containers/widgets/shared/layout-header";
import { LayoutSection } from "korvessa-ui/containers/widgets/shared/layout-section";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { compose } from "korvessa-ui/util/compose/composer";
import WIDGETS from "korvessa-utilities/constants/widgets";

/**
 * Whatever is not named counts as false, so `{}` gives a layout of content alone.
 */
type Sections = Readonly<{ hasHeader?: boolean; hasFooter?: boolean; hasStickyFooter?: boolean }>;

type Props = Omit<WidgetPlace, "widgetConfig"> &
  Pick<StyledWidgetProps, "css"> &
  Readonly<{ widgetConfig: WidgetConfigOf<"PageLayout"> }>;

/** The container of a layout: a page's own content, with those sections around it that pages share. */
const layout = (name: string, { hasHeader = false, hasFooter = false, hasStickyFooter = false }: Sections) =>
  compose(
    widget(name),
    withElementQueries(),
  )((props: Props) => {
    // `widgetConfig`, `notice` and `children` are the layout's own and are taken out, so that
    // `place` can be spread into the sections without them.
    const { widgetConfig, notice, children: _sections, ...place } = props;
    const { page } = place;
    // A page drops its footer by listing that type. Without a page or a list the footer stays, and
    // the sticky footer does not depend on this.
    const isFooterHidden = page?.skipShowWidgetTypes?.includes(WIDGETS.GROUP_FOOTER) ?? false;
    // `with-footer` is true only when the layout has a footer and the page hides it. It is false
    // when the footer is drawn, and false for a layout that has none.
    const classes = {
      "with-header": hasHeader,
      "with-sticky-footer": hasStickyFooter,
      // Sheets know by this name the pages that go without their foot.
      "with-footer": hasFooter && isFooterHidden,
    };
    // The children written here replace those inside `props`. A notice takes the place of the
    // content, while header and footers stay. `GroupColumns` is keyed by the content's id, so
    // going from content "a" to "b" mounts new columns instead of keeping the state of the old
    // ones.
    return (
      <PageLayoutView {...props} sectionClassName={[page?.customSectionClassName, classes]}>
        {hasHeader && <LayoutHeader {...place} headerId={widgetConfig.headerId} />}
        <GroupWrap name={page?.name}>
          {({ groupWrapRef }) => (
            <>
              {notice}
              {!notice && page?.contentId && (
                <GroupColumns
                  {...place}
                  key={page.contentId}
                  widgetConfigId={page.contentId}
                  className={hasHeader ? undefined : "group-content"}
                  groupWrapRef={groupWrapRef}
                  rootColumns
                />
              )}
              {hasFooter && !isFooterHidden && (
                <LayoutSection {...place} layoutSectionId={widgetConfig.footerId} />
              )}
            </>
          )}
        </GroupWrap>
        {hasStickyFooter && <LayoutSection {...place} layoutSectionId={widgetConfig.stickyFooterId} />}
      </PageLayoutView>
    );
  });

/** The container of each layout by its type. */
export const pageLayouts = {
  [WIDGETS.PAGE_LAYOUT]: layout("PageLayout", { hasHeader: true, hasFooter: true }),
  [WIDGETS.PAGE_LAYOUT_DOUBLE_FOOTER]: layout("PageLayoutDoubleFooter", {
    hasHeader: true,
    hasFooter: true,
    hasStickyFooter: true,
  }),
  [WIDGETS.PAGE_LAYOUT_STICKY_FOOTER]: layout("PageLayoutStickyFooter", {
    hasHeader: true,
    hasStickyFooter: true,
  }),
  [WIDGETS.LIST_LAYOUT]: layout("ListLayout", { hasHeader: true }),
  [WIDGETS.CONTENT_ONLY_LAYOUT]: layout("ContentOnlyLayout", {}),
};

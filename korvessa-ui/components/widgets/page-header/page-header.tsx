/*
 * Draws the head of a page: an optional back button, then either a plain title or the header of
 * the page's subject. The page's systemPageType decides which, through the subjectHeaders
 * registry. The router and the routing state serve the back button, and the page's metadata from
 * the store serves the title. The subject's header sits in its own Suspense inside the frame, so
 * the frame and back button stay in place while it loads.
 */
import type { Collections } from "korvessa-platform/collection/registry";
import { Icon } from "korvessa-ui/components/shared/icon";
import { buildBackHandler } from "korvessa-ui/components/widgets/helpers";
import { subjectHeaders } from "korvessa-ui/components/widgets/page-header/subject-headers";
import type { SubjectHeaderProps } from "korvessa-ui/components/widgets/page-header/subject-headers";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import type { StoreState } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import { PAGE_HEADER_LAYOUTS, PAGE_HEADER_SIZES } from "korvessa-utilities/constants/widgets";
import { createElement, Suspense } from "korvessa-vendor/react";

export { HeaderBackLink } from "korvessa-ui/components/widgets/page-header/header-back-link";

type Props = WidgetViewProps<"PageHeader"> &
  Omit<WidgetPlace, "widgetConfig"> &
  Readonly<{
    page?: Collections["pages"]["record"] | undefined;
    /**
     * Comes from the store and not with the page, so it may describe another page than the one
     * drawn here.
     */
    pageMeta: Readonly<{ id?: string; title?: string }> | undefined;
    routing: StoreState["routing"];
    appRouter: AppRouter;
  }>;

/** Apart from the frame around it, which is there while the code comes. */
function SubjectHeader(props: SubjectHeaderProps & Readonly<{ systemPageType: string }>) {
  const Header = subjectHeaders.find(props.systemPageType);
  return Header ? createElement(Header, props) : null;
}

/** What a page is called, and the way back; on the page of somebody or something its name, picture and controls. */
function PageHeader(props: Props) {
  const { widgetConfig, styleName, tagName, style, page, pageMeta, routing, appRouter } = props;
  // A page without a type gives an empty string, for which no header is registered, so the plain
  // title is used.
  const systemPageType = page?.systemPageType ?? "";
  // Asked of the registry without loading the header, because the class of the frame depends on
  // the answer at once.
  const hasSubject = subjectHeaders.has(systemPageType);
  const hasBackButton = widgetConfig.isBackButtonMode;
  // The metadata's title counts only if its id is that of this page. For page a1 named "Agenda",
  // metadata of a1 titled "Day One" gives "Day One"; metadata of b2, or an empty title, gives
  // "Agenda".
  const title = (pageMeta?.id === page?._id && pageMeta?.title) || page?.name;
  // A missing layout or size falls back to LEFT and REGULAR. The page-title class is for a title
  // that stands alone, with neither a subject nor a back button.
  return (
    <WidgetFrame
      styleName={styleName}
      tagName={tagName}
      style={style}
      className={[
        widgetConfig.layout ?? PAGE_HEADER_LAYOUTS.LEFT,
        widgetConfig.size ?? PAGE_HEADER_SIZES.REGULAR,
        !hasSubject && !hasBackButton && "page-title",
      ]}
    >
      {hasBackButton && (
        <button
          type="button"
          {...styleName("backButton", "m-tertiary m-small")}
          onClick={buildBackHandler({ appRouter, routing })}
        >
          <Icon name="far fa-chevron-left" /> Back
        </button>
      )}
      {hasSubject ? (
        <Suspense>
          <SubjectHeader {...props} systemPageType={systemPageType} />
        </Suspense>
      ) : (
        <h1 {...styleName("title")}>{title}</h1>
      )}
    </WidgetFrame>
  );
}

export default compose(
  withAppRouter(),
  withReduxConnect(({ meta, routing }: StoreState) => ({ pageMeta: meta.get("page"), routing })),
  styleNames(),
)(PageHeader);

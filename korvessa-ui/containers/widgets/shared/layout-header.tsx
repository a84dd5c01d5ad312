/*
 * Draws the page header: loading bars above the layout section that holds the header's widgets.
 * The sizes composer supplies the ref by which the header's element is reached under HEADER_SIZE,
 * and the style composer supplies the class props. In the admin the bars and their log entry are
 * left out, but the wrapper and the section stay.
 */
import { SEARCH_LOADING_SCOPE } from "korvessa-ui/actions/loading-bar";
import { LoadingBar } from "korvessa-ui/components/shared/loading-bar";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withSizes } from "korvessa-ui/composers/with-sizes";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { LayoutSection } from "korvessa-ui/containers/widgets/shared/layout-section";
import { HEADER_SIZE } from "korvessa-ui/contexts/sizes";
import type { Sizes } from "korvessa-ui/contexts/sizes";
import { compose } from "korvessa-ui/util/compose/composer";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";

/**
 * The sizes are optional, so the header can be drawn without them and then simply has no ref.
 */
type Props = WidgetPlace & Partial<Sizes> & Readonly<{ styleName: StyleName; headerId: string | undefined }>;

/**
 * What is not named here is the place, which goes on to the section whole. headerId is taken out
 * because the section expects it as layoutSectionId.
 */
function Header({ styleName, getSizeRefById, headerId, ...place }: Props) {
  // Stands in the body of the component, so it runs at each render and not just the first.
  if (!isAdmin) logAppInitialization("LoadingBar:render");
  // Worked out once because both bars, the general one and the one for searches, share it.
  const bar = styleName("loadingBar");
  return (
    <header {...styleName("headerWrap")} ref={getSizeRefById?.(HEADER_SIZE)}>
      <div className="mainLoadingBar">
        {!isAdmin && (
          <>
            <LoadingBar {...bar} />
            <LoadingBar {...bar} scope={SEARCH_LOADING_SCOPE} />
          </>
        )}
      </div>
      <LayoutSection {...place} layoutSectionId={headerId} />
    </header>
  );
}

/** The head of a page, with what shows that something is loading. Others may ask how high it is. */
export const LayoutHeader = compose(styleNames(), withSizes)(Header);

import { withIsPreview } from "korvessa-ui/composers/with-is-preview";
import type { RouteParams } from "korvessa-ui/router/routes";
import { adds } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { getParamFromSystemPage } from "korvessa-utilities/constants/system-pages";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import type { ComponentType } from "korvessa-vendor/react";

type Previewed = Readonly<{ isPreview: boolean; resourceId?: string | null | undefined }>;

type OnPage = Readonly<{
  page?: Readonly<{ systemPageType?: SystemPageType | null | undefined }> | null | undefined;
  routeParams?: RouteParams | undefined;
}>;

/** A page in the preview has no address of its own: the record that is shown takes the place of its parameter. */
const withResource = adds(
  "withResource",
  ({ resourceId, page, routeParams }: Partial<Previewed> & OnPage): OnPage => {
    const parameter = page?.systemPageType && getParamFromSystemPage(page.systemPageType);
    if (!resourceId || !parameter) return {};
    return { routeParams: { ...routeParams, [parameter]: resourceId }, [parameter]: resourceId };
  },
);

/**
 * Brings a view its data: made up by the first composer in a preview that shows no certain record, stored ones by the
 * second composer everywhere else.
 */
export function withDataByContext<Added extends object, InPreview extends object, Needed extends object>(
  previewComposer: Composer<Added, InPreview>,
  dataComposer: Composer<Added, Needed>,
): Composer<Added & Previewed, InPreview & Needed & OnPage>;
export function withDataByContext(previewComposer: Composer<object>, dataComposer: Composer<object>) {
  return (View: ComponentType<object>): ComponentType<object> => {
    const WithPreviewData = previewComposer(View);
    const WithData = withResource(dataComposer(View));
    const ByContext = (props: Previewed) =>
      props.isPreview && !props.resourceId ? <WithPreviewData {...props} /> : <WithData {...props} />;
    return withIsPreview(ByContext);
  };
}

import { RenderHtml } from "korvessa-ui/components/shared/render-html";

/** A page that is written out, in the place of widgets. */
const StaticPage = ({ html }: Readonly<{ html: string }>) => (
  <RenderHtml keepsLayout className="static-page" html={html} />
);

export default StaticPage;

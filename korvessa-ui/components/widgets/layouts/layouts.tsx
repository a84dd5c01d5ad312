import { Cookie } from "korvessa-ui/components/cookie/cookie";
import type { PropsWithChildren } from "korvessa-vendor/react";

/** What all layouts of a site have around them. */
const Layouts = ({ children }: PropsWithChildren) => (
  <div className="layouts-widget-wrap">
    {children}
    <Cookie />
  </div>
);

export default Layouts;

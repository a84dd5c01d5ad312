import { Cookie } from "korvessa-ui/components/cookie/cookie";
import { dressKit } from "korvessa-ui/components/shared/kit/dress-kit";
import type { StyleContext } from "korvessa-utilities/common/styles";
import type { PropsWithChildren } from "korvessa-vendor/react";

type Props = PropsWithChildren<Readonly<{ styleSettingsByType?: StyleContext | undefined }>>;

/** What all layouts of a site have around them. */
function Layouts({ children, styleSettingsByType }: Props) {
  // Before anything below is drawn, so that nothing has to be drawn again.
  if (styleSettingsByType) dressKit(styleSettingsByType);
  return (
    <div className="layouts-widget-wrap">
      {children}
      <Cookie />
    </div>
  );
}

export default Layouts;

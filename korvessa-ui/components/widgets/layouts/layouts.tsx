import { Cookie } from "korvessa-ui/components/cookie/cookie";
import { KitTheme } from "korvessa-ui/components/shared/kit/kit-theme";
import type { StyleContext } from "korvessa-utilities/common/styles";
import type { PropsWithChildren } from "korvessa-vendor/react";

type Props = PropsWithChildren<Readonly<{ styleSettingsByType?: StyleContext | undefined }>>;

/** What all layouts of a site have around them. */
const Layouts = ({ children, styleSettingsByType }: Props) => (
  <KitTheme styleSettingsByType={styleSettingsByType}>
    <div className="layouts-widget-wrap">
      {children}
      <Cookie />
    </div>
  </KitTheme>
);

export default Layouts;

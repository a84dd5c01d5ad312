import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";

type Props = Readonly<{ styleName: StyleName; text: string; path: string }>;

/** The way from a page to the one that it belongs to. */
export const HeaderBackLink = ({ styleName, text, path }: Props) => (
  <AppLink {...styleName("backLink")} to={path}>
    <Icon name="far fa-chevron-left" />
    {text}
  </AppLink>
);

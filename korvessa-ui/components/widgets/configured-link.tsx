import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { PartProps } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import { CORDOVA_BROWSER_TARGETS } from "korvessa-utilities/lib/cordova/cordova";
import type { PropsWithChildren } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  Readonly<{
    to: string | null | undefined;
    part: PartProps;
    /** Whether it leaves the page, and on phones the app. */
    newTab?: boolean | undefined;
    outside?: boolean | undefined;
  }>
>;

/** A link that organisers have set up, with the way in which it is to open. */
export const ConfiguredLink = ({ to, part, newTab, outside, children }: Props) => (
  <AppLink
    {...part}
    to={to ?? undefined}
    openInNewTab={newTab}
    cordovaTarget={outside ? CORDOVA_BROWSER_TARGETS.EXTERNAL : CORDOVA_BROWSER_TARGETS.INTERNAL}
  >
    {children}
  </AppLink>
);

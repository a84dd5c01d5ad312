import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { PartProps } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import { memberOf } from "korvessa-utilities/common/operation";
import { CORDOVA_BROWSER_TARGETS } from "korvessa-utilities/lib/cordova/cordova";
import type { PropsWithChildren } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  Readonly<{
    /** The widget's configuration, or an item of it. */
    of: unknown;
    to: string | null | undefined;
    part: PartProps;
    /** The fields that say whether the link leaves the page, and on phones the app. */
    newTab?: string;
    outside?: string;
  }>
>;

/** A link that organisers have set up, with the way in which it is to open. */
export const ConfiguredLink = ({
  of,
  to,
  part,
  newTab = "targetBlank",
  outside = "nativeTargetExternal",
  children,
}: Props) => (
  <AppLink
    {...part}
    to={to ?? undefined}
    openInNewTab={memberOf(of, newTab) === true}
    cordovaTarget={
      memberOf(of, outside) === true ? CORDOVA_BROWSER_TARGETS.EXTERNAL : CORDOVA_BROWSER_TARGETS.INTERNAL
    }
  >
    {children}
  </AppLink>
);

/*
 * Draws the first button of the mobile header, as a menu button or a back button, and leaves the
 * click to its parent.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { MouseEvent } from "korvessa-vendor/react";

type Props = Readonly<{
  /** Opens the menu; else the button leads back. */
  showNavigation: boolean;
  /**
   * This counts just for the menu button: as a back button it reports aria-expanded as false
   * whatever the value.
   */
  isOpen: boolean;
  styleName: StyleName;
  onClick: (event: MouseEvent) => void;
}>;

export const HeaderIcon = ({ showNavigation, isOpen, styleName, onClick }: Props) => (
  <button
    type="button"
    {...styleName("headerIcon")}
    title={showNavigation ? "Menu" : "Back"}
    aria-label={showNavigation ? "Open Mobile Menu" : "Go back"}
    aria-expanded={showNavigation && isOpen}
    onClick={onClick}
  >
    <Icon name={`far fa-${showNavigation ? "bars" : "chevron-left"}`} />
  </button>
);
